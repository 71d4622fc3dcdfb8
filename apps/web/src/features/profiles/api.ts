import type { ProfileGalleryItem, UserProfile } from '@kelva/contract/profiles'
import type { Snowflake, User } from '@kelva/contract/records'
import type { ProfilePatch } from '@kelva/contract/userSettings'
import { toCode } from '@kelva/shared/folding'
import { type QueryClient, useQuery } from '@tanstack/react-query'
import { useSessionStore } from '../../core/account/session'
import { takeMe } from '../../core/account/takeMe'
import { ApiError, api, path } from '../../core/server/api'
import { updateCachedData } from '../../core/server/cachedData'
import { readIfLost } from '../../core/server/readIfLost'

const RETRIES = 2

/** One person may be cached several times: for each community, by name, and the user's own profile as `@me`. */
export const profileKeys = {
  all: ['profile'] as const,
  byId: (userId: Snowflake, communityId: Snowflake | null = null) =>
    ['profile', 'id', userId, communityId ?? ''] as const,
  byUsername: (username: string) => ['profile', 'username', toCode(username)] as const,
}

/** A missing person stays missing, so a 404 is not repeated. */
const retry = (failures: number, error: Error) =>
  !(error instanceof ApiError && error.status === 404) && failures < RETRIES

export const readProfile = (userId: Snowflake, communityId: Snowflake | null = null, signal?: AbortSignal) =>
  api.get<UserProfile>(path`/users/${userId}/profile`, { query: { communityId }, signal })

/** The signed-in user is `@me`. Without a user there is no request. */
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

/** Open screens keep the shown profile; the next one to open reads it again. */
export function markProfilesStale(cache: QueryClient): void {
  void cache.invalidateQueries({ queryKey: profileKeys.all, refetchType: 'none' })
}

/** Reads a person's profile again where it is shown, and elsewhere when it is next opened. */
export function refreshProfiles(cache: QueryClient, userId: Snowflake): void {
  void cache.invalidateQueries({
    queryKey: profileKeys.all,
    predicate: ({ state }) => (state.data as UserProfile | undefined)?.user.id === userId,
  })
}

/** The newest running save of each note. */
const noteSaves = new Map<Snowflake, Promise<void>>()

/** Saves of one note run one after another, so that the last one wins, here and on the server. */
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

/** Changes the signed-in user's own profile. After a lost answer it is read again. */
export const saveProfile = (patch: ProfilePatch): Promise<void> =>
  readIfLost(
    takeMe(() => api.patch<User>('/users/@me', patch)),
    () => takeMe(() => api.get<User>('/users/@me')),
  )

/** An existing picture, or a newly uploaded one. */
export type GalleryEntry = { id: Snowflake } | { attachmentId: Snowflake }

export const putGallery = (items: readonly GalleryEntry[]) =>
  api.put<ProfileGalleryItem[]>('/users/@me/gallery', { items })
