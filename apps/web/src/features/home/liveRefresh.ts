import type { GatewayEvent, GatewayEventName, GatewayEvents } from '@kelva/contract/gatewayEvents'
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
  'MESSAGE_DELETE_BULK',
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
  if (event === 'PRESENCE_UPDATE') return useGatewayStore.getState().relationships[data.userId]?.type === 'FRIEND'
  if (event === 'MESSAGE_UPDATE') return isShownCorrection(data)
  return HOME_REFRESH_EVENTS.has(event)
}

/** Messages change often, by their previews and threads too. The page shows only the text of the last one of a place. */
function isShownCorrection({ id, channelId, content, editedAt }: GatewayEvents['MESSAGE_UPDATE']): boolean {
  if (content === undefined || !editedAt) return false
  const { channels, privateChannels } = useGatewayStore.getState()
  const place = channels[channelId] ?? privateChannels[channelId]
  // Threads are not among the known channels.
  return !place || place.lastMessageId === id
}

/**
 * Reads the page's data again. A running request is not cancelled for that: on a slow connection none would ever finish
 * in busy times. The next request follows it.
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

/** After the page is left, the first relevant event marks its data as old, so that coming back reads it again. */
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

/** Updates the home page by gateway events while it is shown. */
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
