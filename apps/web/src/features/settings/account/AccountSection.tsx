import type { User } from '@kelva/contract/records'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useSessionStore } from '../../../core/account/session'
import { UnsavedBar } from '../../../shell/parts/UnsavedBar'
import { AccountCard } from './AccountCard'
import { AgeCheckCard } from './AgeCheckCard'
import { DangerZone } from './DangerZone'
import { PasswordCard } from './PasswordCard'
import { PhoneCard } from './PhoneCard'
import { ProofDialog } from './ProofDialog'
import { TwoFactorCard } from './TwoFactorCard'
import { useAccountForm } from './useAccountForm'
import './account.css'

/** The sign-in details, their protection, and closing the account. */
export function AccountSection() {
  const me = useSessionStore((session) => session.me)
  return me && <OwnAccount key={me.id} me={me} />
}

function OwnAccount({ me }: { me: User }) {
  const { t } = useTranslation('settings')
  const form = useAccountForm(me)
  const [isConfirming, setIsConfirming] = useState(false)
  const askToConfirm = () => form.canSave && setIsConfirming(true)
  return (
    <>
      <AccountCard me={me} form={form} onSubmit={askToConfirm} />
      <PhoneCard />
      <AgeCheckCard />
      <PasswordCard />
      <TwoFactorCard username={me.username} isOn={me.twoFactorEnabled === true} />
      <DangerZone withCode={me.twoFactorEnabled === true} />
      <UnsavedBar
        visible={form.isDirty}
        canSave={form.canSave}
        error={form.error}
        onReset={form.discard}
        onSave={askToConfirm}
      />
      {isConfirming && (
        <ProofDialog
          title={t('account.confirmTitle')}
          description={t('account.confirmBody')}
          submitLabel={t('account.confirmSave')}
          onProof={({ password }) => form.save(password)}
          onClose={() => setIsConfirming(false)}
        />
      )}
    </>
  )
}
