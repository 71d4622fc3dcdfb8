/** What people of one conversation or channel have watched together. */

import type { Snowflake } from '@kelva/contract/records'
import { useInfiniteQuery, useQueryClient } from '@tanstack/react-query'
import type { TFunction } from 'i18next'
import { useEffect } from 'react'
import { onEvents } from '../../../core/gateway/gateway'
import { cinemaApi } from '../api'

/**
 * A page with fewer entries counts as the last one, so this must not exceed what the server sends
 * per page.
 */
const PAGE_SIZE = 20
const FRESH_MS = 60_000

export const historyKey = (channelId: Snowflake) => ['cinema-history', channelId] as const

/** Newest first. */
export function useCinemaHistory(channelId: Snowflake) {
  const queryClient = useQueryClient()
  // The film that has just ended is to appear in the list at once.
  useEffect(
    () =>
      onEvents({
        CINEMA_CHANNEL_UPDATE(update) {
          // An update that carries a salon is about one that exists; only its absence can mean
          // that a film has ended.
          if (update.channelId !== channelId || update.salon) return
          void queryClient.invalidateQueries({ queryKey: historyKey(channelId) })
        },
      }),
    [queryClient, channelId],
  )
  return useInfiniteQuery({
    queryKey: historyKey(channelId),
    queryFn: ({ pageParam }) => cinemaApi.history(channelId, pageParam),
    initialPageParam: undefined as Snowflake | undefined,
    // The last id of a full page is the cursor for the next. If exactly 20 entries exist, one more
    // request returns an empty page and ends the list.
    getNextPageParam: ({ items }) => (items.length >= PAGE_SIZE ? items.at(-1)?.id : undefined),
    staleTime: FRESH_MS,
  })
}

export function formatWatchedDuration(t: TFunction, seconds: number): string {
  // Rounded before the split, so 3590 seconds become 60 minutes and then 1 h 0 min. Anything under
  // 90 seconds, even 0, reads as 1 minute.
  const minutes = Math.max(1, Math.round(seconds / 60))
  const h = Math.floor(minutes / 60)
  const m = minutes % 60
  return h > 0 ? t('watched.hoursMinutes', { h, m }) : t('watched.minutes', { m })
}
