import { knownPublicConfig } from './publicConfig'

const EARLY_ERROR_QUEUE_LIMIT = 10

export interface MonitoringConfig {
  dsn: string
  environment?: string
}

interface MonitoringClient {
  init(config: MonitoringConfig & { release: string }): unknown
  captureException(error: unknown): unknown
}

let client: MonitoringClient | null = null
let givenUp = false
let queue: unknown[] = []

function queueError(error: unknown): void {
  if (!client && !givenUp && queue.length < EARLY_ERROR_QUEUE_LIMIT) queue.push(error)
}

const onError = (event: ErrorEvent) => queueError(event.error ?? event.message)
const onRejection = (event: PromiseRejectionEvent) => queueError(event.reason)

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
  loaded.init({ ...config, release: __BUILD_COMMIT__ })
  client = loaded
  for (const error of early) client.captureException(error)
  return true
}
