/*
 * Keeps a login on hold until its device is confirmed by a mailed link, and reports to the parent
 * how the wait ended. A poll runs beside the panel and turns its outcome into one of the
 * callbacks. Sending the link again moves the expiry that the poll works with and starts a pause
 * before the next request. Errors of resending stay in the panel, while errors of the poll go to
 * the parent.
 */
import { Banner, Button } from '@kelva/ui'
import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { apiErrorText } from '../core/server/errorTexts'
import { useSubmission } from '../shell/parts/useSubmission'
import { cancelDeviceChallenge, resendDeviceLink } from './api'
import { useDeviceChallengePoll } from './devicePoll'
import type { DeviceChallenge, SessionOutcome } from './records'
import { WaitingLine } from './WaitingLine'

/**
 * How long the resend button stays disabled after a link was sent again; the first link starts no
 * such pause.
 */
export const RESEND_COOLDOWN_MS = 60_000

export interface DeviceVerificationPanelProps {
  challenge: DeviceChallenge
  onSession: (outcome: SessionOutcome) => void
  onEnded: (reason: 'expired' | 'elsewhere') => void
  onError: (text: string) => void
  onCancel: () => void
}

/** Waits until the person has opened the link in their mail. */
export function DeviceVerificationPanel({
  challenge: { challenge, email, expiresAt, pollIntervalMs },
  onSession,
  onEnded,
  onError,
  onCancel,
}: DeviceVerificationPanelProps) {
  const { t } = useTranslation('auth')
  // Kept as state because each new link brings a new expiry; the one in the challenge is just the
  // starting value.
  const [expiresAtMs, setExpiresAtMs] = useState(() => Date.parse(expiresAt))
  const { isSending, error, submit } = useSubmission(apiErrorText)
  // Unknown until the first resend is answered. The button is disabled at exactly 0, so an unknown
  // number still allows a try.
  const [resendsLeft, setResendsLeft] = useState<number>()
  const [resent, setResent] = useState(false)
  const [coolingDown, setCoolingDown] = useState(false)

  useDeviceChallengePoll(challenge, {
    pollIntervalMs,
    expiresAt: expiresAtMs,
    onOutcome(result) {
      // A sign-in elsewhere is told apart; any other ending is reported as expired.
      if (result.type === 'session') onSession(result.outcome)
      else if (result.type === 'error') onError(apiErrorText(result.error))
      else onEnded(result.reason === 'signed-in-elsewhere' ? 'elsewhere' : 'expired')
    },
  })

  useEffect(() => {
    // The timer starts when the pause begins and is cleared if the panel goes away first.
    if (!coolingDown) return
    const timer = setTimeout(() => setCoolingDown(false), RESEND_COOLDOWN_MS)
    return () => clearTimeout(timer)
  }, [coolingDown])

  const resend = () =>
    submit(async () => {
      // Takes the earlier confirmation away while a new request runs. If that request fails, the
      // lines below it are skipped: the old expiry stays and no pause begins.
      setResent(false)
      const answer = await resendDeviceLink(challenge)
      setExpiresAtMs(Date.parse(answer.expiresAt))
      setResendsLeft(answer.resendsLeft)
      setResent(true)
      setCoolingDown(true)
    })

  return (
    <>
      <Banner tone="accent">
        <b>{t('login.deviceTitle')}</b> — {t('login.deviceSent', { email })}
      </Banner>
      <WaitingLine>{t('login.deviceWaiting')}</WaitingLine>
      <p className="auth-hint">{t('login.deviceHint')}</p>
      {error ? (
        <Banner tone="danger">{error}</Banner>
      ) : (
        resent && <Banner icon="check">{t('login.deviceResent')}</Banner>
      )}
      <Button
        variant="secondary"
        block
        icon="refresh"
        loading={isSending}
        disabled={coolingDown || resendsLeft === 0}
        onClick={resend}
      >
        {t('login.deviceResend')}
      </Button>
      <Button
        variant="ghost"
        block
        onClick={() => {
          // Not waited for: the parent leaves the panel at once, whatever becomes of the request.
          cancelDeviceChallenge(challenge)
          onCancel()
        }}
      >
        {t('login.deviceCancel')}
      </Button>
    </>
  )
}
