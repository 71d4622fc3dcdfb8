/*
 * Loads the staff overview for one range and refreshes it every minute while the query is in use.
 */
import { STAFF_RANGE_DEFAULT, type StaffRangeDays } from '@kelva/contract/staff/choices'
import type { StaffOverview } from '@kelva/contract/staff/overview'
import { keepPreviousData, useQuery } from '@tanstack/react-query'
import { api } from '../../../core/server/api'
import { staffQueryKeys } from '../kit'

const REFRESH_MS = 60_000

/** The sidebar's counts come from the default range, so that both share one answer. */
export function useStaffOverview(days: StaffRangeDays = STAFF_RANGE_DEFAULT, enabled = true) {
  // The days are part of the key, so each range has its own cache entry, and keepPreviousData
  // bridges the gap when the range changes.
  return useQuery({
    queryKey: [...staffQueryKeys.overview, days],
    queryFn: ({ signal }) => api.get<StaffOverview>('/staff/overview', { signal, query: { days } }),
    placeholderData: keepPreviousData,
    refetchInterval: REFRESH_MS,
    enabled,
  })
}
