import { Button, EmptyState, Icon, joinClassNames } from '@kelva/ui'
import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { isRouteErrorResponse, Link, useRouteError } from 'react-router'
import { siteLink } from '../host/siteLinks'
import { reportError } from '../start/monitoring'
import { useLanguage } from '../texts/i18n'
import './placeholders.css'

/** Says that there is nothing at the address, wherever it stands. */
export function NotFoundState() {
  const { t } = useTranslation('common')
  return (
    <EmptyState
      kind="not-found"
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

/** Takes the whole page when a route cannot be loaded or drawn. */
export function RouteErrorPage() {
  const { t } = useTranslation('common')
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
        <EmptyState kind="offline" />
      </main>
    )
  }
  return (
    <main className="error-page qv-root">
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
    </main>
  )
}

/** Leads to the public page that tells whether the service is in trouble. */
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
