/** What the server tells about a person beyond their public record. */
import { type QueryClient, useQuery } from '@tanstack/react-query'
import type { CustomStatus, IsoTime, Snowflake, User, UserPresence } from '../../core/records'
import { ApiError, api, path } from '../../core/server/api'
import { updateCachedData } from '../../core/server/cachedData'

const RETRIES = 2

export interface ProfileConnection {
  provider: string
  handle: string
  url: string | null
}

export interface UserProfile {
  user: User
  pronouns: string
  bio: string
  tags: string[]
  accentColor: string | null
  customStatus: CustomStatus | null
  createdAt: IsoTime
  /** Names of the public flags. */
  badges: string[]
  connections: ProfileConnection[]
  mutualFriendsCount: number
  mutualCommunities: { id: Snowflake; name: string; iconUrl: string | null; iconArt: string | null }[]
  /** The reader's own note about the person. */
  note: string | null
  presence: UserPresence
}

export const profileKeys = {
  all: ['profile'] as const,
  byId: (userId: Snowflake, communityId: Snowflake | null) => ['profile', 'id', userId, communityId ?? ''] as const,
}

/** Asks for nothing without a user. */
export function useProfile(userId: Snowflake, communityId: Snowflake | null = null) {
  return useQuery({
    queryKey: profileKeys.byId(userId, communityId),
    queryFn: ({ signal }) => api.get<UserProfile>(path`/users/${userId}/profile`, { query: { communityId }, signal }),
    enabled: userId !== '',
    retry: (failures, error) => !(error instanceof ApiError && error.status === 404) && failures < RETRIES,
  })
}

/** A person may be cached under several keys; all of them take the saved note. */
export async function saveUserNote(cache: QueryClient, userId: Snowflake, note: string): Promise<void> {
  const saved = await api.put<{ note: string | null } | undefined>(path`/users/@me/notes/${userId}`, { note })
  updateCachedData<UserProfile>(cache, { queryKey: profileKeys.all }, (profile) =>
    profile.user.id === userId ? { ...profile, note: saved?.note ?? note } : profile,
  )
}
