import { Banner, Button } from '@kelva/ui'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Navigate } from 'react-router'
import { apiErrorText } from '../core/errorTexts'
import { useSessionStore } from '../core/session'
import { AuthLayout } from './AuthLayout'
import { approveQrCode } from './api'

/** Stands for the waiting device until the server has named it. */
const UNNAMED_DEVICE = 'KELVA Masaüstü'

export function QrApprovePage({ qrId }: { qrId: string }) {
  const { t } = useTranslation('auth')
  const status = useSessionStore((state) => state.status)
  const [busy, setBusy] = useState(false)
  const [error, setError] = useState<string>()
  const [approvedDevice, setApprovedDevice] = useState<string>()

  if (status === 'anonymous') {
    const here = `/qr?id=${encodeURIComponent(qrId)}`
    return <Navigate to={`/login?next=${encodeURIComponent(here)}`} replace />
  }

  async function approve() {
    setBusy(true)
    setError(undefined)
    try {
      setApprovedDevice((await approveQrCode(qrId)).deviceName)
    } catch (failure) {
      setError(apiErrorText(failure))
    } finally {
      setBusy(false)
    }
  }

  return (
    <AuthLayout
      title={t('qr.approveTitle')}
      subtitle={t('qr.approveBody', { device: approvedDevice ?? UNNAMED_DEVICE })}
    >
      {approvedDevice !== undefined ? (
        <Banner tone="accent" icon="check">
          {t('qr.approved')}
        </Banner>
      ) : (
        <>
          {error !== undefined && <Banner tone="danger">{error}</Banner>}
          <Button size="lg" block loading={busy} disabled={status === 'loading'} onClick={approve}>
            {t('qr.approve')}
          </Button>
        </>
      )}
    </AuthLayout>
  )
}
