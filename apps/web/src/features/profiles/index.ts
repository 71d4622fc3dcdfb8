/** What the rest of the application may use of profiles. */
export { saveUserNote, type UserProfile, useProfile } from './api'
export { profileAccentStyle, profileBadges } from './profileLook'
