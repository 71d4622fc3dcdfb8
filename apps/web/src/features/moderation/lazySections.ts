/** The sections of a community's settings, in a file of their own, so that whoever lists them loads nothing of them. */
export const loadModerationSection = () => import('./ModerationSection').then((module) => module.ModerationSection)
export const loadSafetySection = () => import('./safety/SafetySection').then((module) => module.SafetySection)
