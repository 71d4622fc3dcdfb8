/*
 * Shows whether two-step sign-in is on and opens the matching dialog. Turning it on is left to
 * TwoFactorSetup; turning it off goes through a ProofDialog that asks for the password and a code.
 * The card keeps no copy of the on/off state, which comes from the parent.
 */
import { Button, useToast } from '@kelva/ui'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { SettingsBlock } from '../../../shell/settingsKit'
import { disableTwoStep, type Proof, rereadMe } from './api'
import { ProofDialog } from './ProofDialog'
import { TwoFactorSetup } from './TwoFactorSetup'

const ID = 'us-account-two-step'

/** Turns two-step sign-in on and off. */
export function TwoFactorCard({ username, isOn }: { username: string; isOn: boolean }) {
  const { t } = useTranslation('settings')
  const { toast } = useToast()
  // Independent of isOn, so TwoFactorSetup stays mounted when isOn becomes true during the setup
  // and can still show the backup codes.
  const [dialog, setDialog] = useState<'enable' | 'disable' | null>(null)
  const close = () => setDialog(null)

  // If disableTwoStep rejects, the rest is skipped and ProofDialog shows the failure in its
  // fields. After success ProofDialog closes itself through onClose.
  async function disable(proof: Proof) {
    await disableTwoStep(proof)
    // It is off, even if the record cannot be read again now; the gateway sends it too.
    await rereadMe().catch(() => {})
    toast({ tone: 'success', title: t('account.disabled') })
  }

  return (
    <SettingsBlock
      id={ID}
      title={t('account.twoFactor')}
      description={t(isOn ? 'account.twoFactorOn' : 'account.twoFactorOff')}
      actions={
        isOn ? (
          <Button variant="danger-ghost" aria-describedby={`${ID}-title`} onClick={() => setDialog('disable')}>
            {t('account.disable2fa')}
          </Button>
        ) : (
          <Button icon="shield" onClick={() => setDialog('enable')}>
            {t('account.enable2fa')}
          </Button>
        )
      }
    >
      {dialog === 'enable' && <TwoFactorSetup username={username} isOn={isOn} onClose={close} />}
      {dialog === 'disable' && (
        <ProofDialog
          title={t('account.disable2fa')}
          description={t('account.disableBody')}
          submitLabel={t('account.disable2fa')}
          destructive
          withCode
          onProof={disable}
          onClose={close}
        />
      )}
    </SettingsBlock>
  )
}
