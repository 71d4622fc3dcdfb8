import type { QueryClient, QueryKey } from '@tanstack/react-query'

const GATHER_MS = 2000

/** Whether somebody is loading the next page of one of the lists. Fetching the list now would cancel that page. */
const isReadOn = (cache: QueryClient, queryKey: QueryKey) =>
  cache
    .getQueryCache()
    .findAll({ queryKey, fetchStatus: 'fetching' })
    .some(({ state }) => state.fetchMeta?.fetchMore)

/** Fetches lists again when they have changed: a lone change at once, those that follow it closely all together. */
export function gatherRefetches(cache: QueryClient, gatherMs = GATHER_MS) {
  const bursts = new Map<string, { timer: ReturnType<typeof setTimeout>; hasMore: boolean }>()

  function refetch(queryKey: QueryKey): void {
    const name = JSON.stringify(queryKey)
    const burst = bursts.get(name)
    if (burst) {
      burst.hasMore = true
      return
    }
    const mustWait = isReadOn(cache, queryKey)
    if (!mustWait) void cache.invalidateQueries({ queryKey })
    const timer = setTimeout(() => {
      const { hasMore } = bursts.get(name)!
      bursts.delete(name)
      if (hasMore) refetch(queryKey)
    }, gatherMs)
    bursts.set(name, { timer, hasMore: mustWait })
  }

  return {
    refetch,
    stop() {
      for (const { timer } of bursts.values()) clearTimeout(timer)
      bursts.clear()
    },
  }
}
