/*
 * Reads the health report and polls for a new one while a component uses the hook.
 */
import type { SystemHealth } from '@kelva/contract/staff/overview'
import { useQuery } from '@tanstack/react-query'
import { api } from '../../../core/server/api'
import { staffQueryKeys } from '../kit'

/**
 * In milliseconds, so every 30 seconds.
 */
const REFRESH_MS = 30_000

export const useSystemHealth = () =>
  useQuery({
    queryKey: staffQueryKeys.system,
    // Passing the signal on lets the query library abort a request that is no longer needed.
    queryFn: ({ signal }) => api.get<SystemHealth>('/staff/system', { signal }),
    refetchInterval: REFRESH_MS,
  })
