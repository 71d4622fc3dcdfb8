import { Banner, Button } from '@kelva/ui'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate, useSearchParams } from 'react-router'
import { applySession } from '../core/account/session'
import { useIsShown } from '../core/hooks/useIsShown'
import { ApiError } from '../core/server/api'
import { apiErrorText } from '../core/server/errorTexts'
import { AuthLayout } from './AuthLayout'
import { approveDevice, signInHere } from './api'
import { BackToLogin } from './BackToLogin'
import type { DeviceApproval, SessionOutcome } from './records'
import { useOnce } from './useOnce'
import { WaitingLine } from './WaitingLine'

const APPROVAL_TEXTS: Record<string, string> = { waiting: 'device.approved', 'signed-in': 'device.signedIn' }

/** Where the link in a mail leads that lets a new device sign in. */
export function VerifyDevicePage() {
  const { t } = useTranslation('auth')
  const navigate = useNavigate()
  const isShown = useIsShown()
  const token = useSearchParams()[0].get('token') ?? ''
  const [pageError, setPageError] = useState<string>()
  const [approval, setApproval] = useState<DeviceApproval>()
  const [busy, setBusy] = useState(false)
  const [signInError, setSignInError] = useState<string>()

  function enter(outcome: SessionOutcome) {
    applySession(outcome)
    if (isShown()) void navigate('/home', { replace: true })
  }

  useOnce(async () => {
    if (!token) return setPageError(t('device.failed'))
    try {
      const answer = await approveDevice(token)
      if ('kind' in answer) enter(answer)
      else setApproval(answer)
    } catch (failure) {
      setPageError(apiErrorText(failure, t('device.failed')))
    }
  })

  async function enterHere(current: DeviceApproval) {
    setBusy(true)
    setSignInError(undefined)
    try {
      enter(await signInHere(token))
    } catch (failure) {
      // The device that waited was faster.
      if (failure instanceof ApiError && failure.code === 'DEVICE_SIGNED_IN') {
        setApproval({ ...current, deviceStatus: 'signed-in' })
      } else setSignInError(apiErrorText(failure))
    } finally {
      setBusy(false)
    }
  }

  return (
    <AuthLayout title={t('device.title')} footer={<BackToLogin />}>
      {pageError !== undefined && <Banner tone="danger">{pageError}</Banner>}
      {approval && (
        <>
          <Banner tone="accent" icon="check">
            {t(APPROVAL_TEXTS[approval.deviceStatus] ?? 'device.approvedAway', {
              device: approval.deviceName,
              platform: t(`device.platform.${approval.platform}`),
            })}
          </Banner>
          {signInError !== undefined && <Banner tone="danger">{signInError}</Banner>}
          {approval.deviceStatus !== 'signed-in' && (
            <Button variant="secondary" block loading={busy} onClick={() => enterHere(approval)}>
              {t('device.signInHere')}
            </Button>
          )}
        </>
      )}
      {!approval && pageError === undefined && <WaitingLine>{t('device.checking')}</WaitingLine>}
    </AuthLayout>
  )
}
