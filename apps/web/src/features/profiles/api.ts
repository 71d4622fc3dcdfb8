import type { ProfileGalleryItem, UserProfile } from '@kelva/contract/profiles'
import type { Snowflake, User } from '@kelva/contract/records'
import type { ProfilePatch } from '@kelva/contract/userSettings'
import { type QueryClient, useQuery } from '@tanstack/react-query'
import { useSessionStore } from '../../core/account/session'
import { ApiError, api, path } from '../../core/server/api'
import { updateCachedData } from '../../core/server/cachedData'
import { readIfLost } from '../../core/server/readIfLost'

const RETRIES = 2

/** One person may be cached several times: for each community, by name, and oneself as `@me`. */
export const profileKeys = {
  all: ['profile'] as const,
  byId: (userId: Snowflake, communityId: Snowflake | null = null) =>
    ['profile', 'id', userId, communityId ?? ''] as const,
  byUsername: (username: string) => ['profile', 'username', username.toLowerCase()] as const,
}

/** Nobody who is not there appears by asking again. */
const retry = (failures: number, error: Error) =>
  !(error instanceof ApiError && error.status === 404) && failures < RETRIES

export const readProfile = (userId: Snowflake, communityId: Snowflake | null = null, signal?: AbortSignal) =>
  api.get<UserProfile>(path`/users/${userId}/profile`, { query: { communityId }, signal })

/** The signed-in user is `@me`. Asks for nothing without a user. */
export function useProfile(userId: Snowflake, communityId: Snowflake | null = null) {
  return useQuery({
    queryKey: profileKeys.byId(userId, communityId),
    queryFn: ({ signal }) => readProfile(userId, communityId, signal),
    enabled: userId !== '',
    retry,
  })
}

export function useProfileByUsername(username: string) {
  return useQuery({
    queryKey: profileKeys.byUsername(username),
    queryFn: ({ signal }) => api.get<UserProfile>(path`/users/username/${username}/profile`, { signal }),
    enabled: username !== '',
    retry,
  })
}

/** Changes a person's profile wherever it is cached. */
export function updateProfiles(
  cache: QueryClient,
  userId: Snowflake,
  change: (profile: UserProfile) => UserProfile,
): void {
  updateCachedData<UserProfile>(cache, { queryKey: profileKeys.all }, (profile) =>
    profile.user.id === userId ? change(profile) : profile,
  )
}

/** Screens keep the profile that they show; the next one to open reads it anew. */
export function markProfilesStale(cache: QueryClient): void {
  void cache.invalidateQueries({ queryKey: profileKeys.all, refetchType: 'none' })
}

/** Reads a person's profile again wherever it shows, and elsewhere when it next opens. */
export function refreshProfiles(cache: QueryClient, userId: Snowflake): void {
  void cache.invalidateQueries({
    queryKey: profileKeys.all,
    predicate: ({ state }) => (state.data as UserProfile | undefined)?.user.id === userId,
  })
}

/** The newest save of each note that is still on its way. */
const noteSaves = new Map<Snowflake, Promise<void>>()

/** Saves of one note follow one another, so that the last one stands, here and on the server. */
export function saveUserNote(cache: QueryClient, userId: Snowflake, note: string): Promise<void> {
  const ownId = useSessionStore.getState().me?.id
  const send = async () => {
    if (useSessionStore.getState().me?.id !== ownId) return
    const saved = await api.put<{ note: string | null } | undefined>(path`/users/@me/notes/${userId}`, { note })
    updateProfiles(cache, userId, (profile) => ({ ...profile, note: saved?.note ?? note }))
  }
  const save: Promise<void> = (noteSaves.get(userId) ?? Promise.resolve()).then(send, send).finally(() => {
    if (noteSaves.get(userId) === save) noteSaves.delete(userId)
  })
  noteSaves.set(userId, save)
  return save
}

/** Hands the signed-in user's new record to `take`, also when only reading it again tells what became of the change. */
export async function saveProfile(patch: ProfilePatch, take: (user: User) => void): Promise<void> {
  const change = api.patch<User>('/users/@me', patch)
  take(await readIfLost(change, async () => take(await api.get<User>('/users/@me'))))
}

/** A picture that stays, or one that has just been uploaded. */
export type GalleryEntry = { id: Snowflake } | { attachmentId: Snowflake }

export const putGallery = (items: readonly GalleryEntry[]) =>
  api.put<ProfileGalleryItem[]>('/users/@me/gallery', { items })
