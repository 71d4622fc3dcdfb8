import { Banner, Button, Input } from '@kelva/ui'
import { type FormEvent, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { apiErrorText } from '../core/server/errorTexts'
import { AuthLayout } from './AuthLayout'
import { requestPasswordReset } from './api'
import { BackToLogin } from './BackToLogin'

export function ForgotPage() {
  const { t } = useTranslation('auth')
  const [email, setEmail] = useState('')
  const [phase, setPhase] = useState<'idle' | 'busy' | 'ok'>('idle')
  const [error, setError] = useState<string>()

  async function submit(event: FormEvent) {
    event.preventDefault()
    setPhase('busy')
    setError(undefined)
    try {
      await requestPasswordReset(email)
      setPhase('ok')
    } catch (failure) {
      setError(apiErrorText(failure, t('register.emailInvalid')))
      setPhase('idle')
    }
  }

  return (
    <AuthLayout title={t('forgot.title')} subtitle={t('forgot.subtitle')} footer={<BackToLogin />}>
      {phase === 'ok' ? (
        <Banner tone="accent" icon="inbox">
          {t('forgot.sent')}
        </Banner>
      ) : (
        <form className="auth-form" noValidate onSubmit={submit}>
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
          <Button type="submit" size="lg" block loading={phase === 'busy'} disabled={email === ''}>
            {t('forgot.submit')}
          </Button>
        </form>
      )}
    </AuthLayout>
  )
}
