/*
 * Completes a sign-in with a code from an authenticator app or with a backup code. MfaPage takes
 * the ticket from the history state and sends people without one back to the login; CodeScreen
 * submits the ticket with the code and stores the session it gets. Both kinds of code share one
 * piece of state, so changing between them has to empty it.
 */
import { Button, Input } from '@kelva/ui'
import { type FormEvent, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Navigate, useLocation } from 'react-router'
import { applySession } from '../core/account/session'
import { apiErrorText } from '../core/server/errorTexts'
import { cleanTyped } from '../core/texts/cleanTyped'
import { useSubmission } from '../shell/parts/useSubmission'
import { AuthLayout } from './AuthLayout'
import { submitCode } from './api'
import { BackToLogin } from './BackToLogin'

/**
 * An app code must have exactly this length, whereas the number for backup codes is a lower bound.
 */
const APP_CODE_LENGTH = 6
const BACKUP_CODE_MIN = 6

/**
 * Other characters go before the cut: "123 456" becomes "123456". Cutting to six first would leave
 * "123 45" and lose the last digit.
 */
const digitsOf = (text: string) => text.replace(/\D/g, '').slice(0, APP_CODE_LENGTH)

/** The second step of a sign-in. Its ticket travels in the history entry, never in the address. */
export function MfaPage() {
  // Empty when somebody opens the address directly, and typed as unknown because a history entry
  // can hold anything.
  const ticket: unknown = useLocation().state?.ticket
  // replace takes this entry out of the history. Otherwise the back button would return here and
  // be redirected again.
  return typeof ticket === 'string' ? <CodeScreen ticket={ticket} /> : <Navigate to="/login" replace />
}

function CodeScreen({ ticket }: { ticket: string }) {
  const { t } = useTranslation(['auth', 'common'])
  const [mode, setMode] = useState<'totp' | 'backup'>('totp')
  const [code, setCode] = useState('')
  const { isSending, error, setError, submit } = useSubmission((failure) =>
    apiErrorText(failure, t('common:errors.codes.INVALID_CODE')),
  )
  const isApp = mode === 'totp'
  // digitsOf has already cleaned an app code, so its length is enough. A backup code is measured
  // without outer spaces: " abc12 " counts as five and keeps the button disabled.
  const isComplete = isApp ? code.length === APP_CODE_LENGTH : code.trim().length >= BACKUP_CODE_MIN

  function enter(event: FormEvent) {
    event.preventDefault()
    void submit(async () => {
      // Trimmed in the same way as for the check of completeness, so what was counted is what is
      // sent.
      const outcome = await submitCode(mode, ticket, code.trim())
      // The guard of this page moves signed-in people on.
      if (outcome.kind === 'session') applySession(outcome)
    })
  }

  // Without the reset, a half-typed backup code would stand in the field for digits, since
  // digitsOf runs on changes and not on a value that is already there. The error belonged to the
  // old code and goes too.
  function switchMode() {
    setMode(isApp ? 'backup' : 'totp')
    setCode('')
    setError(null)
  }

  return (
    <AuthLayout
      title={t('mfa.title')}
      subtitle={t(isApp ? 'mfa.subtitle' : 'mfa.backupSubtitle')}
      footer={<BackToLogin />}
    >
      <form className="auth-form" noValidate onSubmit={enter}>
        {isApp ? (
          <Input
            key="totp"
            className="auth-otp"
            label={t('mfa.code')}
            inputMode="numeric"
            autoComplete="one-time-code"
            autoFocus
            error={error}
            value={code}
            // No maxLength: it would cut a pasted "123 456" before the space is gone.
            onChange={(event) => setCode(cleanTyped(event.target, digitsOf))}
          />
        ) : (
          <Input
            key="backup"
            label={t('mfa.backup')}
            autoComplete="off"
            autoCapitalize="none"
            spellCheck={false}
            autoFocus
            error={error}
            value={code}
            onChange={(event) => setCode(event.target.value)}
          />
        )}
        <Button type="submit" size="lg" block loading={isSending} disabled={!isComplete}>
          {t('mfa.submit')}
        </Button>
        <Button variant="ghost" block onClick={switchMode}>
          {t(isApp ? 'mfa.useBackup' : 'mfa.useApp')}
        </Button>
      </form>
    </AuthLayout>
  )
}
