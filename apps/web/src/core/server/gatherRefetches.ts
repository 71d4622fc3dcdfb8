import type { QueryClient, QueryKey } from '@tanstack/react-query'

const GATHER_MS = 2000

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
    void cache.invalidateQueries({ queryKey })
    const timer = setTimeout(() => {
      const { hasMore } = bursts.get(name)!
      bursts.delete(name)
      if (hasMore) refetch(queryKey)
    }, gatherMs)
    bursts.set(name, { timer, hasMore: false })
  }

  return {
    refetch,
    stop() {
      for (const { timer } of bursts.values()) clearTimeout(timer)
      bursts.clear()
    },
  }
}
