import type { Breadcrumb, BrowserOptions, ErrorEvent } from '@sentry/browser'
import { API_BASE_URL, CLIENT_PLATFORM, isDesktopApp, isPhoneApp } from '../host/config'
import { knownPublicConfig } from './publicConfig'

const EARLY_ERROR_QUEUE_LIMIT = 10

/** Noise that nobody can act on. */
export const MONITORING_IGNORED_MESSAGES = [
  /ResizeObserver loop/,
  /^AbortError/,
  /The operation was aborted/,
  /Non-Error promise rejection captured/,
]
/** Scripts of browser extensions. */
export const MONITORING_DENIED_SOURCES = [/^(chrome|moz|safari|safari-web)-extension:\/\//]

const SENSITIVE_HEADER_PATTERN =
  /^(authorization|cookie|set-cookie|x-forwarded-for|x-real-ip|forwarded|x-device-token|.*token.*)$/i

export interface MonitoringConfig {
  dsn: string
  environment?: string
}

/** The parts of the monitoring client that this module uses. */
interface MonitoringClient {
  init(options: BrowserOptions): unknown
  captureException(error: unknown): unknown
}

let client: MonitoringClient | null = null
let givenUp = false
let queue: unknown[] = []

function queueError(error: unknown): void {
  if (!client && !givenUp && queue.length < EARLY_ERROR_QUEUE_LIMIT) queue.push(error)
}

const onError = (event: ErrorEventLike) => queueError(event.error ?? event.message)
const onRejection = (event: PromiseRejectionEvent) => queueError(event.reason)
type ErrorEventLike = Pick<globalThis.ErrorEvent, 'error' | 'message'>

/** Keeps the first uncaught errors until monitoring runs or turns out to be off. */
export function captureEarlyErrors(): void {
  addEventListener('error', onError)
  addEventListener('unhandledrejection', onRejection)
}

/** Reports an error that somebody caught; never throws. */
export function reportError(error: unknown): void {
  if (client) client.captureException(error)
  else queueError(error)
}

/** The address for reports, or null when the server names no monitoring. */
export async function fetchMonitoringConfig(): Promise<MonitoringConfig | null> {
  try {
    const config = await knownPublicConfig<{ monitoring: MonitoringConfig | null }>()
    return config?.monitoring?.dsn ? config.monitoring : null
  } catch {
    return null
  }
}

/** Starts monitoring, once per page; false when it stays off. */
export async function startErrorMonitoring(
  enabled = true,
  fetchConfig: () => Promise<MonitoringConfig | null> = fetchMonitoringConfig,
  loadClient: () => Promise<MonitoringClient> = () => import('./monitoringClient'),
): Promise<boolean> {
  const config = enabled ? await fetchConfig() : null
  const loaded = config && (await loadClient().catch(() => null))
  // From here on nothing is awaited, so that no error is lost between the two captures.
  removeEventListener('error', onError)
  removeEventListener('unhandledrejection', onRejection)
  const early = queue
  queue = []
  if (!config || !loaded) {
    givenUp = true
    return false
  }
  loaded.init({
    dsn: config.dsn,
    tunnel: `${API_BASE_URL}/api/v1/monitoring/errors`,
    environment: config.environment,
    release: __BUILD_COMMIT__,
    dataCollection: { userInfo: false, cookies: false, httpBodies: [], urlQueryParams: false },
    enhanceFetchErrorMessages: false,
    integrations: (defaults) => defaults.filter((integration) => integration.name !== 'BrowserSession'),
    initialScope: { tags: { platform: isDesktopApp ? 'desktop' : isPhoneApp ? CLIENT_PLATFORM : 'web' } },
    ignoreErrors: MONITORING_IGNORED_MESSAGES,
    denyUrls: MONITORING_DENIED_SOURCES,
    beforeSend: scrubErrorEvent,
    beforeBreadcrumb: scrubBreadcrumb,
  })
  client = loaded
  for (const error of early) client.captureException(error)
  return true
}

/** An address without its query and fragment, which may hold a token, and without people's names and invite codes. */
const scrubAddress = (address: string) =>
  address
    .replace(/[?#].*$/s, '')
    .replace(/\/(u|users\/username)\/[^/]+/, '/$1/:username')
    .replace(/\/(invites?)\/[^/]+/, '/$1/:code')

/** Removes everything from a report that could identify or sign in a person, except the user's identifier. */
export function scrubErrorEvent(event: ErrorEvent): ErrorEvent {
  const { request, user, breadcrumbs } = event
  const scrubbed = { ...event }
  if (request) {
    const { query_string: _query, cookies: _cookies, data: _data, ...rest } = request
    const headers = Object.entries(rest.headers ?? {})
      .filter(([name]) => !SENSITIVE_HEADER_PATTERN.test(name))
      // The page before this one may have been opened by a link with a token.
      .map(([name, value]) => [name, /^referer$/i.test(name) ? scrubAddress(value) : value])
    scrubbed.request = {
      ...rest,
      ...(rest.url !== undefined && { url: scrubAddress(rest.url) }),
      headers: Object.fromEntries(headers),
    }
  }
  if (user) scrubbed.user = { id: user.id }
  if (breadcrumbs) scrubbed.breadcrumbs = breadcrumbs.map(scrubBreadcrumb)
  return scrubbed
}

/** What an element is called often names a person. The pattern ends where the next part of the element's description begins. */
const SPOKEN_ATTRIBUTES = /\[(?:aria-label|title|alt)=".*?"\](?=\[| > |$)/gs

export function scrubBreadcrumb(breadcrumb: Breadcrumb): Breadcrumb {
  const message = breadcrumb.message?.replace(SPOKEN_ATTRIBUTES, '')
  const scrubbed = message === undefined ? breadcrumb : { ...breadcrumb, message }
  if (!breadcrumb.data) return scrubbed
  const data = { ...breadcrumb.data }
  for (const field of ['url', 'from', 'to']) {
    if (typeof data[field] === 'string') data[field] = scrubAddress(data[field])
  }
  return { ...scrubbed, data }
}
