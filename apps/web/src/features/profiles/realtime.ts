import type { PublicUser, User } from '@kelva/contract/records'
import type { QueryClient } from '@tanstack/react-query'
import { onEvents } from '../../core/gateway/gateway'
import { markProfilesStale, profileKeys, refreshProfiles, updateProfiles } from './api'

/** The public fields of a user; the signed-in user's own record contains more. */
export function publicUserFields(user: User): PublicUser {
  const { id, username, displayName, avatarUrl, avatarArt, bannerUrl, bannerArt, accentColor, flags, bot } = user
  return { id, username, displayName, avatarUrl, avatarArt, bannerUrl, bannerArt, accentColor, flags, bot }
}

/** Updates cached profiles by gateway events. Returns the function that ends it. */
export function installProfileCacheSync(cache: QueryClient): () => void {
  // The first page may have read a profile before these listeners were there.
  void cache.invalidateQueries({ queryKey: profileKeys.all })
  return onEvents({
    RELATIONSHIP_ADD({ user, type }) {
      updateProfiles(cache, user.id, (profile) => ({ ...profile, relationship: type }))
      // Changed friendships affect the profiles of others too.
      markProfilesStale(cache)
    },
    RELATIONSHIP_REMOVE({ userId }) {
      updateProfiles(cache, userId, (profile) => ({ ...profile, relationship: null }))
      markProfilesStale(cache)
    },
    USER_UPDATE(told) {
      const user = publicUserFields(told)
      // Only the signed-in user's own record contains these, for example after a change on another device.
      const { pronouns, bio, tags } = told
      updateProfiles(cache, user.id, (profile) => ({
        ...profile,
        user: { ...profile.user, ...user },
        accentColor: user.accentColor ?? null,
        pronouns: pronouns ?? profile.pronouns,
        bio: bio ?? profile.bio,
        tags: tags ?? profile.tags,
      }))
      // The event does not say what else others have changed on their profiles.
      refreshProfiles(cache, user.id)
    },
    // No event says what people have changed since the last session ended.
    READY: () => void cache.invalidateQueries({ queryKey: profileKeys.all }),
  })
}
