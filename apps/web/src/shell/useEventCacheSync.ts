import { useQueryClient } from '@tanstack/react-query'
import { useCallback, useEffect } from 'react'
import { eventKeys } from '../core/events/eventCaches'
import { applyEventDispatch } from '../core/events/eventDispatches'
import { subscribeDispatch } from '../core/gateway/gateway'
import { useAfterReady } from '../core/gateway/useReady'
import { useGatewayStore } from '../core/realtime/store'

/** Keeps cached events, and the counts that communities show of theirs, in step with the gateway. */
export function useEventCacheSync(): void {
  const cache = useQueryClient()
  const askAnew = useCallback(() => void cache.invalidateQueries({ queryKey: eventKeys.all }), [cache])
  useEffect(() => {
    // The first page has read its events before anybody listened.
    askAnew()
    return subscribeDispatch((name, data) => applyEventDispatch(cache, name, data, useGatewayStore.getState().me?.id))
  }, [cache, askAnew])
  // What happened while there was no session is never sent.
  useAfterReady(askAnew)
}
