/*
 * Signs people in with a name and password and handles whatever the server asks for next. Each
 * outcome goes through follow, which stores a session, moves on to the code page, shows the device
 * panel or opens a dialog for an account that can be restored. The panel and the dialog hand their
 * own outcomes back to follow, so one step can lead to another. While a challenge is set, the
 * panel stands in place of the form; the typed texts are kept in the page and are still there when
 * the form returns.
 */
import { Banner, Button, Input } from '@kelva/ui'
import { type FormEvent, useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Link, useNavigate, useSearchParams } from 'react-router'
import { applySession, useSessionStore } from '../core/account/session'
import { lazyComponent } from '../core/frame/lazyCode'
import { useIsShown } from '../core/hooks/useIsShown'
import { isDesktopApp } from '../core/host/config'
import { preloadRoutes } from '../core/routes/routes'
import { routeTable } from '../core/routes/routeTable'
import { apiErrorText } from '../core/server/errorTexts'
import { useSubmission } from '../shell/parts/useSubmission'
import { AuthLayout } from './AuthLayout'
import { restoreAccount, signIn } from './api'
import type { DeviceChallenge, SignInOutcome } from './records'

/**
 * This dialog and the panel below appear for a few outcomes of a sign-in, so their code is loaded
 * apart from the page.
 */
const AsyncConfirmDialog = lazyComponent(() =>
  import('../shell/parts/AsyncConfirmDialog').then((module) => module.AsyncConfirmDialog),
)
const DeviceVerificationPanel = lazyComponent(() =>
  import('./DeviceVerificationPanel').then((module) => module.DeviceVerificationPanel),
)

/** How long after its request a deletion takes place. */
const RESTORE_GRACE_MS = 30 * 24 * 60 * 60_000

/** By then the page is shown and the network is free. */
const LOOK_AHEAD_MS = 2000

/** An account that can be used again. Without a date it was deactivated, with one it will be deleted on that day. */
interface Offer {
  /**
   * Handed back to the server when the person confirms. It is also the key of the dialog, so a
   * second offer starts with a fresh one.
   */
  ticket: string
  /**
   * Already formatted for display. Whether it is there decides between the texts for restoring and
   * those for reactivating.
   */
  date?: string
}

export function LoginPage() {
  const { t } = useTranslation(['auth', 'common'])
  const navigate = useNavigate()
  // Null when the address has no such parameter. get has already decoded the value, so it must be
  // encoded again for the link to the registration page.
  const next = useSearchParams()[0].get('next')
  const hasExpired = useSessionStore((state) => state.expiredFrom !== null)

  const [login, setLogin] = useState('')
  const [password, setPassword] = useState('')
  // The text for wrong credentials is handed along for refusals that have no text of their own: an
  // unknown code with status 401 reads like a wrong password.
  const errorText = (failure: unknown) => apiErrorText(failure, t('common:errors.codes.INVALID_CREDENTIALS'))
  const { isSending, error, setError, submit } = useSubmission(errorText)
  const [challenge, setChallenge] = useState<DeviceChallenge>()
  const [ended, setEnded] = useState<'expired' | 'elsewhere'>()
  const [offer, setOffer] = useState<Offer>()
  const isShown = useIsShown()

  useEffect(() => {
    const timer = setTimeout(() => {
      preloadRoutes(routeTable, '/register', false)
      DeviceVerificationPanel.preload()
    }, LOOK_AHEAD_MS)
    // Someone who leaves within the two seconds causes no loading.
    return () => clearTimeout(timer)
  }, [])

  // Called after a sign-in, after a restored account and by the device panel. It must therefore
  // cope with any outcome at any time, also while a panel or dialog is open.
  function follow(outcome: SignInOutcome) {
    switch (outcome.kind) {
      case 'session':
        setChallenge(undefined)
        // The guard of this page moves signed-in people on.
        return applySession(outcome)
      case 'mfa':
        // People who have opened another page meanwhile stay there.
        return void (isShown() && navigate('/mfa', { state: { ticket: outcome.ticket, next } }))
      case 'device-verification':
        // Otherwise the notice about an earlier link would come back as soon as this new challenge
        // is cancelled.
        setEnded(undefined)
        return setChallenge(outcome)
      case 'reactivate':
        return setOffer({ ticket: outcome.ticket })
      default: {
        // The server gives the time of the request, not of the deletion. A request of
        // 2026-03-01T12:00Z leads to 2026-03-31T12:00Z, and the dialog shows the local date of
        // that moment.
        const deletion = new Date(Date.parse(outcome.deletionScheduledAt) + RESTORE_GRACE_MS)
        setOffer({ ticket: outcome.ticket, date: deletion.toLocaleDateString() })
      }
    }
  }

  function enter(event: FormEvent) {
    event.preventDefault()
    setEnded(undefined)
    // follow runs inside the submitted task, so a failed signIn skips it and its failure becomes
    // the error text under the password.
    void submit(async () => follow(await signIn(login, password)))
  }

  return (
    <AuthLayout
      title={t('login.title')}
      subtitle={t('login.subtitle')}
      footer={
        <>
          {t('login.noAccount')}{' '}
          <Link to={next === null ? '/register' : `/register?next=${encodeURIComponent(next)}`}>
            {t('login.register')}
          </Link>
        </>
      }
    >
      {hasExpired && (
        <Banner tone="warning" icon="clock">
          {t('common:errors.sessionExpired')}
        </Banner>
      )}
      {challenge ? (
        <DeviceVerificationPanel
          key={challenge.challenge}
          challenge={challenge}
          onSession={follow}
          onEnded={(reason) => {
            // Removing the challenge brings back the form. The reason then picks the notice above
            // it and changes the label of the submit button to a retry.
            setChallenge(undefined)
            setEnded(reason)
          }}
          onError={(text) => {
            setChallenge(undefined)
            // Goes into the same state as a failed sign-in, so the text appears under the password
            // field once the form is back.
            setError(text)
          }}
          onCancel={() => setChallenge(undefined)}
        />
      ) : (
        <>
          {ended && (
            <Banner tone="warning" icon="clock">
              {t(ended === 'elsewhere' ? 'login.deviceElsewhere' : 'login.deviceExpired')}
            </Banner>
          )}
          <form className="auth-form" noValidate onSubmit={enter}>
            <Input
              label={t('login.identifier')}
              name="login"
              autoComplete="username"
              autoCapitalize="none"
              autoCorrect="off"
              spellCheck={false}
              autoFocus
              value={login}
              onChange={(event) => setLogin(event.target.value)}
            />
            <Input
              label={t('login.password')}
              name="password"
              type="password"
              autoComplete="current-password"
              error={error}
              value={password}
              onChange={(event) => setPassword(event.target.value)}
            />
            <Link className="qv-link auth-forgot" to="/forgot">
              {t('login.forgot')}
            </Link>
            <Button type="submit" size="lg" block loading={isSending} disabled={login === '' || password === ''}>
              {t(ended ? 'login.deviceRetry' : 'login.submit')}
            </Button>
            {isDesktopApp && (
              <Button variant="secondary" block icon="smartphone" onClick={() => void navigate('/qr')}>
                {t('login.qr')}
              </Button>
            )}
          </form>
        </>
      )}
      {offer && (
        <AsyncConfirmDialog
          key={offer.ticket}
          // The call may have brought a new offer, which the closing of this dialog must leave alone.
          onClose={() => setOffer((current) => (current === offer ? undefined : current))}
          title={t(offer.date ? 'login.restoreTitle' : 'login.reactivateTitle')}
          description={offer.date ? t('login.restoreBody', { date: offer.date }) : t('login.reactivateBody')}
          confirmLabel={t(offer.date ? 'login.restore' : 'login.reactivate')}
          errorText={apiErrorText}
          onConfirm={async () => follow(await restoreAccount(offer.ticket))}
        />
      )}
    </AuthLayout>
  )
}
