import { useQueryClient } from '@tanstack/react-query'
import { useEffect } from 'react'
import { applyEventDispatch } from '../core/events/eventDispatches'
import { eventKeys } from '../core/events/events'
import { subscribeDispatch } from '../core/gateway/gateway'
import { useAfterReady } from '../core/gateway/useReady'
import { useGatewayStore } from '../core/realtime/store'

/** Keeps cached events, and the counts that communities show of theirs, in step with the gateway. */
export function useEventCacheSync(): void {
  const cache = useQueryClient()
  useEffect(
    () =>
      subscribeDispatch((name, data) => {
        if (!name.startsWith('EVENT_') && name !== 'COMMUNITY_DELETE') return
        applyEventDispatch(cache, name, data, useGatewayStore.getState().me?.id)
      }),
    [cache],
  )
  // What happened while there was no session is never sent.
  useAfterReady(() => void cache.invalidateQueries({ queryKey: eventKeys.all }))
}
