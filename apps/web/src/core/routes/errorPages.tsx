import { Button, EmptyState, Icon, joinClassNames } from '@kelva/ui'
import { Component, type ReactNode, useEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { isRouteErrorResponse, Link, useRouteError } from 'react-router'
import { retrySession } from '../account/session'
import { signOut } from '../account/signOut'
import { siteLink } from '../host/siteLinks'
import { FAILURE_STANDS_MS, isServerThere, PageLoadError } from '../host/staleChunk'
import { reportError } from '../server/monitoring'
import { useLanguage } from '../texts/i18n'
import './placeholders.css'

const LOOK_AGAIN_MS = 5000

/** Says that there is nothing at the address, inside the frame or without it. */
export function NotFoundState() {
  const { t } = useTranslation('common')
  return (
    <EmptyState
      kind="not-found"
      headingLevel={1}
      title={t('errors.notFoundTitle')}
      description={t('errors.notFoundBody')}
      action={
        <Link to="/home" className="qv-btn qv-btn--primary">
          {t('actions.goHome')}
        </Link>
      }
    />
  )
}

export function NotFoundPage() {
  return (
    <main className="error-page qv-root">
      <NotFoundState />
    </main>
  )
}

/**
 * Shown instead of a page whose code could not be loaded; everything around it still works. Without a network
 * or a server it tries again as soon as there is one.
 */
export class PageLoadBoundary extends Component<{ children: ReactNode }, { error: unknown }> {
  override state: { error: unknown } = { error: null }

  static getDerivedStateFromError(error: unknown) {
    return { error }
  }

  override render() {
    const { error } = this.state
    if (error === null) return this.props.children
    // Errors while rendering are handled by the frame, or by the whole page.
    if (!(error instanceof PageLoadError)) throw error
    return <PageLoadErrorState error={error} onRetry={() => this.setState({ error: null })} />
  }
}

function PageLoadErrorState({ error, onRetry }: { error: PageLoadError; onRetry: () => void }) {
  const { t } = useTranslation('common')
  const [isOffline] = useState(() => !navigator.onLine)
  const { isServerAway } = error
  const retry = useRef(onRetry)
  useEffect(() => {
    if (!isServerAway) return reportError(error)
    let timer: ReturnType<typeof setTimeout> | undefined
    let isLeft = false
    const tryAgain = async () => {
      clearTimeout(timer)
      const isThere = await isServerThere()
      if (!isLeft)
        timer = isThere ? setTimeout(() => retry.current(), FAILURE_STANDS_MS) : setTimeout(tryAgain, LOOK_AGAIN_MS)
    }
    timer = setTimeout(tryAgain, LOOK_AGAIN_MS)
    window.addEventListener('online', tryAgain)
    return () => {
      isLeft = true
      clearTimeout(timer)
      window.removeEventListener('online', tryAgain)
    }
  }, [isServerAway, error])

  if (!isServerAway) return <BrokenPage />
  return (
    <div className="qv-panel qv-panel--content qv-main page-error">
      {isOffline ? (
        <OfflineState
          action={
            <Link to="/home" className="qv-btn qv-btn--secondary">
              {t('actions.goHome')}
            </Link>
          }
        />
      ) : (
        <OfflineState
          title={t('unreachable.title')}
          description={t('unreachable.body')}
          action={<Button onClick={onRetry}>{t('actions.retry')}</Button>}
        />
      )}
    </div>
  )
}

/** Shown instead of a page that could not be rendered; the frame around it stays. */
export const BrokenPage = () => (
  <div className="qv-panel qv-panel--content qv-main page-error">
    <ServerErrorState />
  </div>
)

/** Replaces the whole page when a route cannot be rendered, or nothing of it can be loaded. */
export function RouteErrorPage() {
  const error = useRouteError()
  const status = isRouteErrorResponse(error) ? error.status : 500
  const [isOffline] = useState(() => !navigator.onLine)
  useEffect(() => {
    if (status >= 500 && !isOffline) reportError(error)
  }, [error, status, isOffline])
  useEffect(() => {
    if (!isOffline) return
    const reload = () => location.reload()
    window.addEventListener('online', reload)
    return () => window.removeEventListener('online', reload)
  }, [isOffline])

  if (status === 404) return <NotFoundPage />
  if (isOffline) {
    return (
      <main className="error-page qv-root">
        <OfflineState />
      </main>
    )
  }
  return (
    <main className="error-page qv-root">
      <ServerErrorState />
    </main>
  )
}

/** Says that there is no network. An illustration would have to be loaded first, so there is an icon. */
export function OfflineState(props: { title?: string; description?: string; action?: ReactNode }) {
  return <EmptyState kind="offline" illustration={<Icon name="connection" size={48} />} {...props} />
}

/** Says that the application waits for the server, which knows who is signed in. It continues by itself. */
export function UnreachableState() {
  const { t } = useTranslation('common')
  return (
    <main className="error-page qv-root">
      <EmptyState
        kind="offline"
        illustration={<Icon name="connection" size={48} />}
        headingLevel={1}
        title={t('unreachable.title')}
        description={t('unreachable.body')}
        action={
          <>
            <Button onClick={retrySession}>{t('actions.retry')}</Button>
            <Button variant="ghost" onClick={() => void signOut()}>
              {t('actions.logout')}
            </Button>
          </>
        }
      />
    </main>
  )
}

function ServerErrorState() {
  const { t } = useTranslation('common')
  return (
    <EmptyState
      kind="server-error"
      title={t('errors.serverTitle')}
      description={t('errors.serverBody')}
      action={
        <>
          <Button onClick={() => location.reload()}>{t('actions.retry')}</Button>
          <StatusPageLink />
        </>
      }
    />
  )
}

/** Links to the public page about the service's state. */
export function StatusPageLink({ size }: { size?: 'sm' }) {
  const { t } = useTranslation('common')
  const language = useLanguage()
  return (
    <a
      className={joinClassNames('qv-btn qv-btn--ghost', size === 'sm' && 'qv-btn--sm')}
      href={siteLink('status', language)}
      target="_blank"
      rel="noopener noreferrer"
    >
      {t('errors.statusLink')}
      <Icon name="external" size={16} />
    </a>
  )
}
