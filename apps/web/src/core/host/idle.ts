const DEFAULT_TIMEOUT_MS = 2000
/** Without idle callbacks, how long to leave the page alone. */
const FALLBACK_DELAY_MS = 200

/** Runs `callback` once the browser has nothing better to do, at the latest after `timeoutMs`. Returns its cancellation. */
export function whenIdle(callback: () => void, timeoutMs = DEFAULT_TIMEOUT_MS): () => void {
  if (typeof window === 'undefined') return () => {}
  if (typeof window.requestIdleCallback === 'function') {
    const handle = window.requestIdleCallback(callback, { timeout: timeoutMs })
    return () => window.cancelIdleCallback(handle)
  }
  const timer = setTimeout(callback, Math.min(timeoutMs, FALLBACK_DELAY_MS))
  return () => clearTimeout(timer)
}
