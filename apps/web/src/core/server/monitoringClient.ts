/** The monitoring client, with what its reports may say. Loaded only where monitoring is on. */
import { init as start } from '@sentry/browser'
import { API_BASE_URL, CLIENT_PLATFORM, isDesktopApp, isPhoneApp } from '../host/config'
import { scrubBreadcrumb, scrubErrorEvent } from './scrubReports'

export { captureException } from '@sentry/browser'

/** Noise that nobody can act on. */
const IGNORED_MESSAGES = [
  /ResizeObserver loop/,
  /^AbortError/,
  /The operation was aborted/,
  /Non-Error promise rejection captured/,
]
/** Scripts of browser extensions. */
const DENIED_SOURCES = [/^(chrome|moz|safari|safari-web)-extension:\/\//]

interface Place {
  dsn: string
  environment?: string
  release: string
}

export function init({ dsn, environment, release }: Place): void {
  start({
    dsn,
    environment,
    release,
    tunnel: `${API_BASE_URL}/api/v1/monitoring/errors`,
    dataCollection: { userInfo: false, cookies: false, httpBodies: [], urlQueryParams: false },
    enhanceFetchErrorMessages: false,
    integrations: (defaults) => defaults.filter((integration) => integration.name !== 'BrowserSession'),
    initialScope: { tags: { platform: isDesktopApp ? 'desktop' : isPhoneApp ? CLIENT_PLATFORM : 'web' } },
    ignoreErrors: IGNORED_MESSAGES,
    denyUrls: DENIED_SOURCES,
    beforeSend: scrubErrorEvent,
    beforeBreadcrumb: scrubBreadcrumb,
  })
}
