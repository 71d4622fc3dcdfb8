/*
 * Reads the staff's answer about the global automod as a cached query, whose request is aborted
 * through the query's signal.
 */
import type { GlobalAutomodAnswer } from '@kelva/contract/staff/settings'
import { useQuery } from '@tanstack/react-query'
import { api } from '../../../core/server/api'
import { staffQueryKeys } from '../kit'

export const useStaffAutoMod = () =>
  useQuery({
    queryKey: staffQueryKeys.automod,
    queryFn: ({ signal }) => api.get<GlobalAutomodAnswer>('/staff/automod', { signal }),
  })
