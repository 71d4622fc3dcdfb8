/** What the rest of the application may use of profiles. */

export type { UserProfile } from '@kelva/contract/profiles'
export { markProfilesStale, profileKeys, saveUserNote, useProfile } from './api'
export { ImageCropper } from './crop/ImageCropper'
export { FriendButton } from './FriendButton'
export { installProfileCacheSync } from './realtime'
export { loadProfilesSection } from './settingsSection'
export { useProfileCard } from './useProfileCard'
