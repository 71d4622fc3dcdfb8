import type { HomeData } from '@kelva/contract/home'
import { useQuery } from '@tanstack/react-query'
import { homeKey } from '../../core/events/eventCaches'
import { api } from '../../core/server/api'

const REFRESH_MS = 300_000

export function useHomeData() {
  return useQuery({
    queryKey: homeKey,
    queryFn: ({ signal }) => api.get<HomeData>('/users/@me/home', { signal }),
    refetchInterval: REFRESH_MS,
    // Without a network the first request must fail and be reported; by default it would silently wait for one.
    networkMode: 'always',
    refetchOnReconnect: 'always',
  })
}
