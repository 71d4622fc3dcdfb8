/** Refetching community home pages that somebody may be looking at. */

import type { Snowflake } from '@kelva/contract/records'
import type { QueryClient } from '@tanstack/react-query'
import { communityKeys } from './communities'

export const HOME_REFETCH_DELAY_MS = 4000

export type HomeRefetchTimers = Map<Snowflake, ReturnType<typeof setTimeout>>

/** Gathers a burst of changes into one refetch, which later changes do not postpone. */
export function scheduleHomeRefetch(cache: QueryClient, timers: HomeRefetchTimers, communityId: Snowflake): void {
  if (timers.has(communityId)) return
  const refetch = () => {
    timers.delete(communityId)
    void cache.invalidateQueries({ queryKey: communityKeys.home(communityId) })
  }
  timers.set(communityId, setTimeout(refetch, HOME_REFETCH_DELAY_MS))
}
