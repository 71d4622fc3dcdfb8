/** The sections of a community's settings. This file is separate, so that listing them does not load them. */
export const loadModerationSection = () => import('./ModerationSection').then((module) => module.ModerationSection)
export const loadSafetySection = () => import('./safety/SafetySection').then((module) => module.SafetySection)
