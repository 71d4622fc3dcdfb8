/** What the rest of the application may use of profiles. */

export type { UserProfile } from '@kelva/contract/profiles'
export { markProfilesStale, profileKeys, saveUserNote, useProfile } from './api'
export { ImageCropper } from './crop/ImageCropper'
export { FriendButton } from './FriendButton'
export { installProfileCacheSync } from './realtime'
export { useProfileCard } from './useProfileCard'

/** The settings section for the user's own profile; loaded separately. */
export const loadProfilesSection = () => import('./editor/ProfilesSection').then((module) => module.ProfilesSection)
