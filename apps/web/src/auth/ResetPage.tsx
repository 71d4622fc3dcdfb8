/*
 * Lets a person choose a new password with the token from the address. Without a token the page
 * shows only an error banner; otherwise the form checks that both entries match, sends token and
 * password through useSubmission, then clears the local session and gives way to a link to the
 * login page. A mismatch and a failed request share one error value, shown at the repeat field.
 */
import { Banner, Button, Input } from '@kelva/ui'
import { type FormEvent, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Link, useSearchParams } from 'react-router'
import { useSessionStore } from '../core/account/session'
import { ApiError } from '../core/server/api'
import { apiErrorText } from '../core/server/errorTexts'
import { useSubmission } from '../shell/parts/useSubmission'
import { AuthLayout } from './AuthLayout'
import { resetPassword } from './api'
import { BackToLogin } from './BackToLogin'

/** The page that the mailed link for a forgotten password leads to. */
export function ResetPage() {
  const { t } = useTranslation('auth')
  // A missing parameter gives null and an empty one gives '', and both end in the banner, so
  // ResetForm can rely on a non-empty token.
  const token = useSearchParams()[0].get('token')
  if (!token) {
    return (
      <AuthLayout title={t('reset.title')}>
        <Banner tone="danger">{t('reset.missing')}</Banner>
      </AuthLayout>
    )
  }
  return (
    <AuthLayout title={t('reset.title')} footer={<BackToLogin />}>
      <ResetForm token={token} />
    </AuthLayout>
  )
}

function ResetForm({ token }: { token: string }) {
  const { t } = useTranslation('auth')
  const [password, setPassword] = useState('')
  const [repeat, setRepeat] = useState('')
  const [isDone, setIsDone] = useState(false)
  // The hint is added only for INVALID_TOKEN: a second attempt can be refused this way although
  // the first one, whose answer got lost, has changed the password.
  const { isSending, error, setError, submit } = useSubmission((failure) => {
    const reason = apiErrorText(failure, t('register.passwordShort'))
    // A link works once. After a lost answer, only the person can find out whether it did.
    const isUsed = failure instanceof ApiError && failure.code === 'INVALID_TOKEN'
    return isUsed ? `${reason} ${t('reset.maybeDone')}` : reason
  })

  function reset(event: FormEvent) {
    event.preventDefault()
    // Returns before submit, so a typing mistake sends no request and leaves the link unused.
    if (password !== repeat) return setError(t('reset.mismatch'))
    void submit(async () => {
      // A rejection here skips the two steps below: the session stays, and the form keeps both
      // entries for another attempt.
      await resetPassword(token, password)
      // The server has ended every session, the one of this browser too.
      useSessionStore.getState().clear(false)
      setIsDone(true)
    })
  }

  if (isDone) {
    return (
      <>
        <Banner tone="accent" icon="check">
          {t('reset.done')}
        </Banner>
        <Link className="qv-btn qv-btn--primary qv-btn--lg qv-btn--block" to="/login">
          {t('login.submit')}
        </Link>
      </>
    )
  }
  return (
    <form className="auth-form" noValidate onSubmit={reset}>
      <Input
        label={t('reset.password')}
        name="password"
        type="password"
        autoComplete="new-password"
        help={t('register.passwordHelp')}
        autoFocus
        value={password}
        onChange={(event) => setPassword(event.target.value)}
      />
      <Input
        label={t('reset.confirm')}
        name="repeat"
        type="password"
        autoComplete="new-password"
        error={error}
        value={repeat}
        onChange={(event) => setRepeat(event.target.value)}
      />
      <Button type="submit" size="lg" block loading={isSending} disabled={password === '' || repeat === ''}>
        {t('reset.submit')}
      </Button>
    </form>
  )
}
