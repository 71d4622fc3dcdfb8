/** The settings section for the user's own profile; loaded separately. */
export const loadProfilesSection = () => import('./editor/ProfilesSection').then((module) => module.ProfilesSection)
