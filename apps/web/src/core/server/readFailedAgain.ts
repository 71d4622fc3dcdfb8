import type { Query } from '@tanstack/react-query'
import { onEvents } from '../gateway/gateway'
import { type ApiError, isPassing } from './api'
import { queryClient } from './queryClient'
import { retryPause } from './retryPause'

/** After a restart of the server everybody is back at nearly the same time. */
const SPREAD_MS = 1000
/** The gateway may be connected while other requests fail. So often a page is tried again then; its reader can do it, too. */
const TRIES = 5
/** The query has been repeated already before it failed. */
const EARLIER_PAUSES = 3

/**
 * Reads shown data again that could not be read while the server was away: with the next connection, and a few times
 * without one. Refusals are final. Returns the function that ends it.
 */
export function readFailedAgain(): () => void {
  const timers = new Set<ReturnType<typeof setTimeout>>()
  const readLater = (delay: number, isMeant: (query: Query) => boolean = () => true) => {
    const read = () => {
      timers.delete(timer)
      const predicate = (query: Query) => isPassing(query.state.error) && isMeant(query)
      for (const query of queryClient.getQueryCache().findAll({ type: 'active', fetchStatus: 'idle', predicate })) {
        // Only what had failed: of a long list perhaps just the next page.
        query.fetch(undefined, { meta: query.state.fetchMeta ?? undefined }).catch(() => {})
      }
    }
    const timer = setTimeout(read, delay)
    timers.add(timer)
  }
  const onConnection = () => readLater(Math.random() * SPREAD_MS)
  const stopEvents = onEvents({ READY: onConnection, RESUMED: onConnection })
  const stopWatching = queryClient.getQueryCache().subscribe((event) => {
    if (event.type !== 'updated' || event.action.type !== 'error' || !isPassing(event.action.error)) return
    const failures = event.query.state.errorUpdateCount
    if (failures > TRIES) return
    const { retryAfter = 0 } = event.action.error as ApiError
    readLater(retryAfter * 1000 + retryPause(EARLIER_PAUSES + failures), (query) => query === event.query)
  })
  return () => {
    stopEvents()
    stopWatching()
    for (const timer of timers) clearTimeout(timer)
  }
}
