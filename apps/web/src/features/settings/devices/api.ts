import type { IsoTime, Snowflake } from '@kelva/contract/records'
import { useQuery } from '@tanstack/react-query'
import type { ClientPlatform } from '../../../core/host/config'
import { api, path } from '../../../core/server/api'
import { queryClient } from '../../../core/server/queryClient'

const SESSIONS_KEY = ['sessions'] as const

export interface SignedInSession {
  id: Snowflake
  platform: ClientPlatform
  deviceName: string
  /** The session of this device. */
  current: boolean
  lastActiveAt: IsoTime
  approxLocation?: string | null
}

/** The sessions of the account. */
export const useSessions = () =>
  useQuery({
    queryKey: SESSIONS_KEY,
    queryFn: ({ signal }) => api.get<SignedInSession[]>('/users/@me/sessions', { signal }),
  })

/** Resolves once the shown list is up to date. */
export const rereadSessions = (): Promise<void> => queryClient.invalidateQueries({ queryKey: SESSIONS_KEY })

export const endSession = (id: Snowflake): Promise<void> => api.delete(path`/users/@me/sessions/${id}`)

/** How many devices were signed out. */
export const endOtherSessions = async (): Promise<number> =>
  (await api.post<{ revoked: number }>('/users/@me/sessions/logout-others')).revoked
