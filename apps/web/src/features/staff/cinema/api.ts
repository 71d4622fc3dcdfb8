/*
 * Reads the cinema overview for a number of days, repeating this every minute, and sends the
 * request that reinstates a community.
 */
import type { Snowflake } from '@kelva/contract/records'
import type { StaffRangeDays } from '@kelva/contract/staff/choices'
import type { CinemaOverview } from '@kelva/contract/staff/cinema'
import { useQuery } from '@tanstack/react-query'
import { api, path } from '../../../core/server/api'

const REFRESH_MS = 60_000

/** The key of all time ranges. */
export const CINEMA_KEY = ['staff', 'cinema'] as const

/**
 * The days follow the shared prefix, so each range has its own cache entry and CINEMA_KEY still
 * matches them all.
 */
export const useCinemaOverview = (days: StaffRangeDays) =>
  useQuery({
    queryKey: [...CINEMA_KEY, days],
    queryFn: ({ signal }) => api.get<CinemaOverview>('/staff/cinema/overview', { signal, query: { days } }),
    refetchInterval: REFRESH_MS,
  })

export const reinstateCinema = (communityId: Snowflake, reason: string) =>
  api.post(path`/staff/communities/${communityId}/cinema-reinstate`, { reason })
