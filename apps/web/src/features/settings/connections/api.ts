/*
 * Reads the connections into one cache entry and changes them on the server. After a successful
 * save or removal the cached list is adjusted directly, so the cards follow at once, and the
 * profiles, which show the same entries, are marked stale.
 */
import type { ConnectionProvider } from '@kelva/contract/connections'
import { useQuery } from '@tanstack/react-query'
import { api, path } from '../../../core/server/api'
import { updateCachedData } from '../../../core/server/cachedData'
import { queryClient } from '../../../core/server/queryClient'
import { readIfLost } from '../../../core/server/readIfLost'
import { markProfilesStale } from '../../profiles'
import type { ConnectionBody } from './connectionDraft'

export const CONNECTIONS_KEY = ['users', '@me', 'connections'] as const

export interface ProfileConnection {
  provider: ConnectionProvider
  handle: string
  url: string | null
  showOnProfile: boolean
  verified: boolean
}

export const useConnections = () =>
  useQuery({
    queryKey: CONNECTIONS_KEY,
    queryFn: ({ signal }) => api.get<ProfileConnection[]>('/users/@me/connections', { signal }),
  })

const readAgain = () => queryClient.invalidateQueries({ queryKey: CONNECTIONS_KEY })

export async function saveConnection(provider: ConnectionProvider, body: ConnectionBody): Promise<void> {
  const change = api.put<ProfileConnection>(path`/users/@me/connections/${provider}`, body)
  // A rejection ends the function here, before replaceCached.
  const saved = await readIfLost(change, readAgain)
  replaceCached(provider, [saved])
}

export async function removeConnection(provider: ConnectionProvider): Promise<void> {
  await readIfLost(api.delete(path`/users/@me/connections/${provider}`), readAgain)
  replaceCached(provider, [])
}

/**
 * An array with one entry replaces that of the provider, and an empty one only drops it. A saved
 * entry moves to the end of the list, which the section does not show, as it goes by provider.
 */
function replaceCached(provider: ConnectionProvider, saved: ProfileConnection[]) {
  updateCachedData<ProfileConnection[]>(queryClient, { queryKey: CONNECTIONS_KEY }, (connections) => [
    ...connections.filter((connection) => connection.provider !== provider),
    ...saved,
  ])
  markProfilesStale(queryClient)
}
