import type { GatewayEvent, GatewayEventName } from '@kelva/contract/gatewayEvents'
import { type QueryClient, useQueryClient } from '@tanstack/react-query'
import { useEffect, useMemo } from 'react'
import { homeKey } from '../../core/events/eventCaches'
import { onAnyEvent } from '../../core/gateway/gateway'
import { useAfterConnect } from '../../core/gateway/useReady'
import { useGatewayStore } from '../../core/realtime/store'
import { createBurst } from './burst'

export const HOME_REFRESH_EVENTS: ReadonlySet<GatewayEventName> = new Set([
  'VOICE_STATE_UPDATE',
  'MESSAGE_CREATE',
  'MESSAGE_DELETE',
  'MESSAGE_ACK',
  'NOTIFICATION_CREATE',
  'RELATIONSHIP_ADD',
  'RELATIONSHIP_REMOVE',
  'EVENT_CREATE',
  'EVENT_UPDATE',
  'EVENT_DELETE',
  'COMMUNITY_CREATE',
  'COMMUNITY_DELETE',
  'COMMUNITY_MEMBER_ADD',
  'CHANNEL_DELETE',
])

function changesHome([event, data]: GatewayEvent): boolean {
  if (event !== 'PRESENCE_UPDATE') return HOME_REFRESH_EVENTS.has(event)
  return useGatewayStore.getState().relationships[data.userId]?.type === 'FRIEND'
}

/**
 * Fetches the page's answer anew. A read that is under way is not broken off for it, which on a slow line would never let
 * one arrive in busy times; the next one follows it.
 */
function createRefresh(cache: QueryClient): () => void {
  let isWaiting = false
  return function refresh() {
    const reading = cache.getQueryCache().find({ queryKey: homeKey, exact: true })
    if (reading?.state.fetchStatus !== 'fetching') {
      void cache.invalidateQueries({ queryKey: homeKey, exact: true })
      return
    }
    if (isWaiting) return
    isWaiting = true
    const followUp = () => {
      isWaiting = false
      refresh()
    }
    reading.promise?.then(followUp, followUp)
  }
}

let stopWatching: (() => void) | null = null

/** Once the page is left, the first event that matters makes its answer old, so that coming back fetches a new one. */
function watchWhileAway(cache: QueryClient, isOldAlready: boolean): void {
  const markOld = () => void cache.invalidateQueries({ queryKey: homeKey, exact: true, refetchType: 'none' })
  if (isOldAlready) {
    markOld()
    return
  }
  stopWatching = onAnyEvent((event) => {
    if (event[0] !== 'READY' && !changesHome(event)) return
    stopWatching?.()
    markOld()
  })
}

/** Keeps the home page in step with the gateway for as long as it is shown. */
export function useHomeLiveRefresh(): void {
  const cache = useQueryClient()
  const refresh = useMemo(() => createRefresh(cache), [cache])
  useAfterConnect(refresh)
  useEffect(() => {
    stopWatching?.()
    const burst = createBurst(refresh)
    const stop = onAnyEvent((event) => {
      if (changesHome(event)) burst.touch()
    })
    return () => {
      stop()
      watchWhileAway(cache, burst.cancel())
    }
  }, [cache, refresh])
}
