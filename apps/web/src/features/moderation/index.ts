/** What the rest of the application may use of moderation. The sections of a community's settings load by themselves. */
export const loadModerationSection = () => import('./ModerationSection').then((module) => module.ModerationSection)
export const loadSafetySection = () => import('./safety/SafetySection').then((module) => module.SafetySection)
