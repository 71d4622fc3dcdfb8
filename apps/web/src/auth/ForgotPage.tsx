/*
 * Asks for an email address and requests a password reset for it. Once the request has succeeded,
 * a notice takes the place of the form. After a failure the form stays, with the typed address
 * intact and the error text under the field.
 */
import { Banner, Button, Input } from '@kelva/ui'
import { type FormEvent, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { apiErrorText } from '../core/server/errorTexts'
import { useSubmission } from '../shell/parts/useSubmission'
import { AuthLayout } from './AuthLayout'
import { requestPasswordReset } from './api'
import { BackToLogin } from './BackToLogin'

export function ForgotPage() {
  const { t } = useTranslation('auth')
  const [email, setEmail] = useState('')
  const [isSent, setIsSent] = useState(false)
  // The email field is the one place for an error here, so the text handed to apiErrorText is the
  // one about a wrong address.
  const { isSending, error, submit } = useSubmission((failure) => apiErrorText(failure, t('register.emailInvalid')))

  function request(event: FormEvent) {
    event.preventDefault()
    void submit(async () => {
      await requestPasswordReset(email)
      // Reached when the request has resolved; a rejection skips it, and the form stays open for
      // another try.
      setIsSent(true)
    })
  }

  return (
    <AuthLayout title={t('forgot.title')} subtitle={t('forgot.subtitle')} footer={<BackToLogin />}>
      {isSent ? (
        <Banner tone="accent" icon="inbox">
          {t('forgot.sent')}
        </Banner>
      ) : (
        <form className="auth-form" noValidate onSubmit={request}>
          <Input
            label={t('register.email')}
            name="email"
            type="email"
            inputMode="email"
            autoComplete="email"
            autoFocus
            error={error}
            value={email}
            onChange={(event) => setEmail(event.target.value)}
          />
          <Button type="submit" size="lg" block loading={isSending} disabled={email === ''}>
            {t('forgot.submit')}
          </Button>
        </form>
      )}
    </AuthLayout>
  )
}
