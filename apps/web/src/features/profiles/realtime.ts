import type { PublicUser, User } from '@kelva/contract/records'
import type { QueryClient } from '@tanstack/react-query'
import { onEvents } from '../../core/gateway/gateway'
import { markProfilesStale, updateProfiles } from './api'

/** What everybody may know of a person; the signed-in user's own record holds more. */
export function publicUserFields(user: User): PublicUser {
  const { id, username, displayName, avatarUrl, avatarArt, bannerUrl, bannerArt, accentColor, flags, bot } = user
  return { id, username, displayName, avatarUrl, avatarArt, bannerUrl, bannerArt, accentColor, flags, bot }
}

/** Keeps cached profiles in step with what the gateway tells. Returns the function that ends it. */
export function installProfileCacheSync(cache: QueryClient): () => void {
  return onEvents({
    RELATIONSHIP_ADD({ user, type }) {
      updateProfiles(cache, user.id, (profile) => ({ ...profile, relationship: type }))
      // Who is whose friend shows on the profiles of others too.
      markProfilesStale(cache)
    },
    RELATIONSHIP_REMOVE({ userId }) {
      updateProfiles(cache, userId, (profile) => ({ ...profile, relationship: null }))
      markProfilesStale(cache)
    },
    USER_UPDATE(told) {
      const user = publicUserFields(told)
      // Only the signed-in user's own record tells these, as when they change them on another device.
      const { pronouns, bio, tags } = told
      updateProfiles(cache, user.id, (profile) => ({
        ...profile,
        user: { ...profile.user, ...user },
        accentColor: user.accentColor ?? null,
        pronouns: pronouns ?? profile.pronouns,
        bio: bio ?? profile.bio,
        tags: tags ?? profile.tags,
      }))
    },
    READY: () => markProfilesStale(cache),
  })
}
