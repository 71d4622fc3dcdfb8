import { Banner, Button } from '@kelva/ui'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Link, useSearchParams } from 'react-router'
import { useSessionStore } from '../core/account/session'
import { takeMe } from '../core/account/takeMe'
import { isUnanswered } from '../core/server/attempts'
import { apiErrorText } from '../core/server/errorTexts'
import { useSubmission } from '../shell/parts/useSubmission'
import { AuthLayout } from './AuthLayout'
import { confirmEmailChange, readMe, resendVerification, verifyEmail } from './api'
import { WaitingLine } from './WaitingLine'

/**
 * The page of the mailed link that confirms an address, the first one of an account or a new one. Programs that check
 * mails open such links too, so a person has to press a button first.
 */
export function VerifyEmailPage() {
  const { t } = useTranslation(['auth', 'common'])
  const [query] = useSearchParams()
  const token = query.get('token')
  const isChange = query.get('change') === '1'
  const signedIn = useSessionStore((state) => state.status === 'authenticated')
  const [outcome, setOutcome] = useState<'success' | 'changed' | 'already' | 'refused'>()
  const { isSending, error, submit } = useSubmission((failure) => apiErrorText(failure, t('verify.failed')))

  const verify = (secret: string) =>
    submit(async () => {
      const before = useSessionStore.getState().me
      try {
        // The link may belong to another account than the one signed in here, which then stays as it is.
        await takeMe(async () => (await (isChange ? confirmEmailChange : verifyEmail)(secret)).user)
        setOutcome(isChange ? 'changed' : 'success')
      } catch (failure) {
        if (isUnanswered(failure)) throw failure
        // A link works once: it may have been used before, or the answer to that got lost.
        if (before) await takeMe(readMe).catch(() => {})
        const { me } = useSessionStore.getState()
        const isDone = before && me && (isChange ? me.email !== before.email : me.emailVerified)
        setOutcome(!isDone ? 'refused' : isChange ? 'changed' : 'already')
        if (!isDone) throw failure
      }
    })

  if (outcome && outcome !== 'refused') {
    return (
      <AuthLayout title={t('verify.title')}>
        <Banner tone="accent" icon="check">
          {t(`verify.${outcome}`)}
        </Banner>
        <Link className="qv-btn qv-btn--primary qv-btn--lg qv-btn--block" to={signedIn ? '/home' : '/login'}>
          {t('common:actions.continue')}
        </Link>
      </AuthLayout>
    )
  }
  if (!token || outcome) {
    const reason = error ?? t('verify.failed')
    return (
      <AuthLayout title={t('verify.title')}>
        <FailedVerification
          // It cannot be read whether this link has confirmed an address.
          message={token && (isChange || !signedIn) ? `${reason} ${t('verify.maybeDone')}` : reason}
          signedIn={signedIn}
        />
      </AuthLayout>
    )
  }
  return (
    <AuthLayout title={t('verify.title')} subtitle={t(isChange ? 'verify.askChange' : 'verify.ask')}>
      {error && <Banner tone="danger">{error}</Banner>}
      {isSending ? (
        <WaitingLine>{t('verify.checking')}</WaitingLine>
      ) : (
        <Button size="lg" block onClick={() => verify(token)}>
          {t(isChange ? 'verify.confirmChange' : 'verify.confirm')}
        </Button>
      )}
    </AuthLayout>
  )
}

function FailedVerification({ message, signedIn }: { message: string; signedIn: boolean }) {
  const { t } = useTranslation('auth')
  const [resent, setResent] = useState(false)
  const { isSending, error, submit } = useSubmission(apiErrorText)
  const resend = () =>
    submit(async () => {
      setResent(false)
      await resendVerification()
      setResent(true)
    })

  return (
    <>
      {resent ? (
        <Banner tone="accent" icon="check">
          {t('verify.resent')}
        </Banner>
      ) : (
        <Banner tone="danger">{error ?? message}</Banner>
      )}
      {signedIn ? (
        <Button variant="secondary" block loading={isSending} onClick={resend}>
          {t('verify.resend')}
        </Button>
      ) : (
        <Link className="qv-btn qv-btn--secondary qv-btn--block" to="/login">
          {t('forgot.back')}
        </Link>
      )}
    </>
  )
}
