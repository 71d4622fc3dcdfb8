import { useQueryClient } from '@tanstack/react-query'
import { useCallback, useEffect } from 'react'
import { eventKeys } from '../core/events/eventCaches'
import { eventCacheListeners } from '../core/events/eventDispatches'
import { onEvents } from '../core/gateway/gateway'
import { useAfterReady } from '../core/gateway/useReady'

/** Keeps cached events, and the counts that communities show of theirs, in step with the gateway. */
export function useEventCacheSync(): void {
  const cache = useQueryClient()
  const askAnew = useCallback(() => void cache.invalidateQueries({ queryKey: eventKeys.all }), [cache])
  useEffect(() => {
    // The first page has read its events before these listeners were there.
    askAnew()
    return onEvents(eventCacheListeners(cache))
  }, [cache, askAnew])
  // No event reports what happened while there was no session.
  useAfterReady(askAnew)
}
