/** What the rest of the application may use of profiles. */
export { markProfilesStale, saveUserNote, useProfile } from './api'
export { FriendButton } from './FriendButton'
export { installProfileCacheSync } from './realtime'
export type { UserProfile } from './records'
export { useProfileCard } from './useProfileCard'
