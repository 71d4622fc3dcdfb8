/*
 * Signs in a desktop by a QR code. An effect requests a code, draws it and polls until the answer
 * brings a session or says that the code has expired. Refreshing raises the generation, which
 * starts the effect again, while the cleanup tells the previous run to stop. Every run has its own
 * flag for this, so an old one cannot write into the state of a new one.
 */
import { Banner, Button } from '@kelva/ui'
import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { applySession } from '../core/account/session'
import { apiErrorText } from '../core/server/errorTexts'
import { AuthLayout } from './AuthLayout'
import { createQrCode, pollQrCode } from './api'
import { BackToLogin } from './BackToLogin'
import { WaitingLine } from './WaitingLine'

const QR_WIDTH = 220
/** Fixed colours: a camera needs the contrast in every theme. */
const QR_LOOK = { margin: 1, width: QR_WIDTH, color: { dark: '#0B0D16', light: '#FFFFFF' } }

/** Shows a code and waits until a signed-in device has approved it. */
export function QrDesktopPage() {
  const { t } = useTranslation('auth')
  const navigate = useNavigate()
  // Its value has no meaning; a change is what starts the effect again.
  const [generation, setGeneration] = useState(0)
  const [code, setCode] = useState<{ url: string; image: string }>()
  const [expired, setExpired] = useState(false)
  const [error, setError] = useState<string>()

  // biome-ignore lint/correctness/useExhaustiveDependencies: each generation asks for a new code.
  useEffect(() => {
    let isCurrent = true
    setCode(undefined)
    setExpired(false)

    async function signInByCode() {
      // On the next turn, so that a development build, which starts every effect twice, asks for one code.
      await Promise.resolve()
      // The first of two development runs has been cleaned up by now and leaves before it requests
      // anything.
      if (!isCurrent) return
      // The drawing library is loaded here, alongside the request, so that neither waits for the
      // other.
      const [created, { toDataURL }] = await Promise.all([createQrCode(), import('qrcode')])
      const image = await toDataURL(created.url, QR_LOOK)
      if (isCurrent) setCode({ url: created.url, image })
      // The loop has no pause of its own: its pace is that of pollQrCode.
      while (isCurrent) {
        const answer = await pollQrCode(created)
        // The page may have been left or refreshed during the poll. A session that arrives then is
        // not applied.
        if (!isCurrent) return
        // A session is recognised by its kind, other answers carry a status. Any status but
        // "expired" leads to another poll.
        if ('kind' in answer) {
          applySession(answer)
          return void navigate('/home', { replace: true })
        }
        if (answer.status === 'expired') return setExpired(true)
      }
    }

    // One failed request or poll ends the whole run and shows its text. Failures of a run that has
    // been given up are dropped.
    signInByCode().catch((failure) => isCurrent && setError(apiErrorText(failure)))
    return () => {
      // Requests under way are not aborted; the checks after the awaits ignore their answers.
      isCurrent = false
    }
  }, [generation])

  return (
    <AuthLayout title={t('qr.desktopTitle')} subtitle={t('qr.desktopBody')} footer={<BackToLogin />}>
      {code && !expired ? (
        <div className="auth-qr">
          <img src={code.image} width={QR_WIDTH} height={QR_WIDTH} alt={code.url} />
        </div>
      ) : (
        <div className="auth-qr is-empty" />
      )}
      {error !== undefined ? (
        <Banner tone="danger">{error}</Banner>
      ) : expired ? (
        <Button variant="secondary" block icon="refresh" onClick={() => setGeneration(generation + 1)}>
          {t('qr.refresh')}
        </Button>
      ) : (
        <WaitingLine>{t('qr.waiting')}</WaitingLine>
      )}
    </AuthLayout>
  )
}
