/*
 * Lets a signed-in person admit the device that shows a QR code. Anonymous visitors go through the
 * login first, with this address as their way back. Opening the page approves nothing: that takes
 * a press of the button below the warning, after which the name of the admitted device is shown.
 */
import { Banner, Button } from '@kelva/ui'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Navigate } from 'react-router'
import { useSessionStore } from '../core/account/session'
import { apiErrorText } from '../core/server/errorTexts'
import { useSubmission } from '../shell/parts/useSubmission'
import { AuthLayout } from './AuthLayout'
import { approveQrCode } from './api'

/** The same address comes from a code that somebody scans, and from a stranger who wants to be let into the account. */
export function QrApprovePage({ qrId }: { qrId: string }) {
  const { t } = useTranslation('auth')
  const status = useSessionStore((state) => state.status)
  const { isSending, error, submit } = useSubmission(apiErrorText)
  const [approvedDevice, setApprovedDevice] = useState<string>()

  if (status === 'anonymous') {
    // Encoded twice on purpose. For the id "a/b" this is "/qr?id=a%2Fb", and the slash becomes
    // "%252F" inside next. Reading next undoes the outer layer alone and yields a working address
    // again.
    const here = `/qr?id=${encodeURIComponent(qrId)}`
    return <Navigate to={`/login?next=${encodeURIComponent(here)}`} replace />
  }

  // The name arrives with the approval itself, so it cannot be shown beforehand.
  const approve = () => submit(async () => setApprovedDevice((await approveQrCode(qrId)).deviceName))

  if (approvedDevice !== undefined) {
    return (
      <AuthLayout title={t('qr.approveTitle')} subtitle={t('qr.approveBody', { device: approvedDevice })}>
        <Banner tone="accent" icon="check">
          {t('qr.approved')}
        </Banner>
      </AuthLayout>
    )
  }
  return (
    <AuthLayout title={t('qr.approveTitle')}>
      <Banner tone="warning" icon="warning">
        {t('qr.approveWarning')}
      </Banner>
      {error && <Banner tone="danger">{error}</Banner>}
      <Button size="lg" block loading={isSending} disabled={status === 'loading'} onClick={approve}>
        {t('qr.approve')}
      </Button>
    </AuthLayout>
  )
}
