/*
 * Shows whether a mobile number is verified and opens the dialog that adds or removes one. The
 * status from useStatus drives the badge, the help text and the button; both dialogs write newer
 * answers into it, so the card follows without another read.
 */
import { Badge, Button, useToast } from '@kelva/ui'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { apiErrorText } from '../../../core/server/errorTexts'
import { AsyncConfirmDialog } from '../../../shell/parts/AsyncConfirmDialog'
import { SettingsBlock } from '../../../shell/settingsKit'
import { type PhoneStatus, readPhone, removePhone } from './api'
import { PhoneVerifyDialog } from './PhoneVerifyDialog'
import { useDayText } from './useDayText'
import { useStatus } from './useStatus'

/**
 * With this status the card renders nothing, as both flags are false.
 */
const NOT_OFFERED: PhoneStatus = { available: false, verified: false, hint: null, verifiedAt: null, pending: null }

/** The mobile number that rewards require. */
export function PhoneCard() {
  const { t } = useTranslation('settings')
  const { toast } = useToast()
  const dayText = useDayText()
  const [status, setStatus] = useStatus(readPhone, NOT_OFFERED)
  const [dialog, setDialog] = useState<'add' | 'remove' | null>(null)
  // A verified number keeps the card visible even when the feature is not available, so it can
  // still be removed. The hooks stand above this return because React needs the same ones on every
  // render.
  if (!status?.available && !status?.verified) return null

  // PhoneVerifyDialog does not close itself after success, so the dialog state is cleared here,
  // together with storing the answer.
  function verified(answer: PhoneStatus) {
    setStatus(answer)
    setDialog(null)
    toast({ tone: 'success', title: t('account.phoneDone') })
  }

  return (
    <SettingsBlock
      id="us-account-phone"
      title={
        <>
          {t('account.phone')} {status.verified && <Badge tone="success">{t('account.phoneVerified')}</Badge>}
        </>
      }
      description={
        status.verified
          ? t('account.phoneVerifiedHelp', { hint: status.hint ?? '', date: dayText(status.verifiedAt) })
          : t('account.phoneHelp')
      }
      actions={
        <Button variant="secondary" onClick={() => setDialog(status.verified ? 'remove' : 'add')}>
          {t(status.verified ? 'account.removePhone' : 'account.addPhone')}
        </Button>
      }
    >
      {dialog === 'add' && (
        <PhoneVerifyDialog status={status} onStatus={setStatus} onVerified={verified} onClose={() => setDialog(null)} />
      )}
      {dialog === 'remove' && (
        <AsyncConfirmDialog
          title={t('account.removePhone')}
          description={t('account.removePhoneBody')}
          confirmLabel={t('account.removePhone')}
          destructive
          errorText={apiErrorText}
          onConfirm={async () => setStatus(await removePhone())}
          onClose={() => setDialog(null)}
        />
      )}
    </SettingsBlock>
  )
}
