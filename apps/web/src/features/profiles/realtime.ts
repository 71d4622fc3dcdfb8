import type { Relationship, Snowflake, User } from '@kelva/contract/records'
import type { QueryClient } from '@tanstack/react-query'
import { subscribeDispatch } from '../../core/gateway/gateway'
import { markProfilesStale, updateProfiles } from './api'

/** What everybody may know of a person; the signed-in user's own record holds more. */
export function publicUserFields(user: User): User {
  const { id, username, displayName, avatarUrl, avatarArt, bannerUrl, bannerArt, accentColor, flags, bot } = user
  return { id, username, displayName, avatarUrl, avatarArt, bannerUrl, bannerArt, accentColor, flags, bot }
}

/** Keeps cached profiles in step with what the gateway tells. Returns the function that ends it. */
export function installProfileCacheSync(cache: QueryClient): () => void {
  return subscribeDispatch((event, data) => {
    switch (event) {
      case 'RELATIONSHIP_ADD': {
        const { user, type } = data as Relationship
        updateProfiles(cache, user.id, (profile) => ({ ...profile, relationship: type }))
        // Who is whose friend shows on the profiles of others too.
        return markProfilesStale(cache)
      }
      case 'RELATIONSHIP_REMOVE': {
        const { userId } = data as { userId: Snowflake }
        updateProfiles(cache, userId, (profile) => ({ ...profile, relationship: null }))
        return markProfilesStale(cache)
      }
      case 'USER_UPDATE': {
        const user = publicUserFields(data as User)
        // Only the signed-in user's own record tells these, as when they change them on another device.
        const { pronouns, bio, tags } = data as User
        return updateProfiles(cache, user.id, (profile) => ({
          ...profile,
          user: { ...profile.user, ...user },
          accentColor: user.accentColor ?? null,
          pronouns: pronouns ?? profile.pronouns,
          bio: bio ?? profile.bio,
          tags: tags ?? profile.tags,
        }))
      }
      case 'READY':
        return markProfilesStale(cache)
    }
  })
}
