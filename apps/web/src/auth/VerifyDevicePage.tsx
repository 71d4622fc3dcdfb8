/*
 * Approves a waiting device with the token from the address, and can also sign in this browser.
 * approve gets either a session, which enter applies before going to /home, or an approval, which
 * is kept as state and turns the page from the question to the result. From there enterHere can
 * exchange the same token for a session here, unless the device has signed in already. Both
 * requests share one useSubmission, and so one busy flag and one error.
 */
import { Banner, Button } from '@kelva/ui'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate, useSearchParams } from 'react-router'
import { applySession } from '../core/account/session'
import { useIsShown } from '../core/hooks/useIsShown'
import { ApiError } from '../core/server/api'
import { apiErrorText } from '../core/server/errorTexts'
import { useSubmission } from '../shell/parts/useSubmission'
import { AuthLayout } from './AuthLayout'
import { approveDevice, signInHere } from './api'
import { BackToLogin } from './BackToLogin'
import type { DeviceApproval, SessionOutcome } from './records'
import { WaitingLine } from './WaitingLine'

/**
 * A status without an entry here falls back to 'device.approvedAway'.
 */
const APPROVAL_TEXTS: Record<string, string> = { waiting: 'device.approved', 'signed-in': 'device.signedIn' }

/**
 * The page of the mailed link that lets a new device sign in. Programs that check mails open such links too, so a
 * person has to press a button first.
 */
export function VerifyDevicePage() {
  const { t } = useTranslation('auth')
  const navigate = useNavigate()
  const isShown = useIsShown()
  const token = useSearchParams()[0].get('token') ?? ''
  const [approval, setApproval] = useState<DeviceApproval>()
  const { isSending, error, submit } = useSubmission((failure) => apiErrorText(failure, t('device.failed')))

  function enter(outcome: SessionOutcome) {
    applySession(outcome)
    // The session is applied even if the person has left the page during the request, but then no
    // jump to /home interrupts them. Replacing the history entry keeps Back from returning to the
    // link's page.
    if (isShown()) void navigate('/home', { replace: true })
  }

  const approve = () =>
    submit(async () => {
      const answer = await approveDevice(token)
      // The presence of kind tells a session from an approval.
      if ('kind' in answer) enter(answer)
      else setApproval(answer)
    })

  const enterHere = (current: DeviceApproval) =>
    submit(async () => {
      try {
        enter(await signInHere(token))
      } catch (failure) {
        // Other failures go on to useSubmission for their text; this one counts as a result, and
        // the changed status also removes the button.
        if (!(failure instanceof ApiError && failure.code === 'DEVICE_SIGNED_IN')) throw failure
        // The waiting device has signed in meanwhile.
        setApproval({ ...current, deviceStatus: 'signed-in' })
      }
    })

  return (
    <AuthLayout title={t('device.title')} footer={<BackToLogin />}>
      {approval ? (
        <Banner tone="accent" icon="check">
          {t(APPROVAL_TEXTS[approval.deviceStatus] ?? 'device.approvedAway', {
            device: approval.deviceName,
            platform: t(`device.platform.${approval.platform}`),
          })}
        </Banner>
      ) : (
        token && (
          <Banner tone="warning" icon="warning">
            {t('device.ask')}
          </Banner>
        )
      )}
      {(error || !token) && <Banner tone="danger">{error ?? t('device.failed')}</Banner>}
      {token && !approval && !isSending && (
        <Button size="lg" block onClick={approve}>
          {t('device.approve')}
        </Button>
      )}
      {!approval && isSending && <WaitingLine>{t('device.checking')}</WaitingLine>}
      {approval && approval.deviceStatus !== 'signed-in' && (
        <Button variant="secondary" block loading={isSending} onClick={() => enterHere(approval)}>
          {t('device.signInHere')}
        </Button>
      )}
    </AuthLayout>
  )
}
