import type { IconName } from './icons'

/** The badges that the kit knows by name, with their icons. */
export const PROFILE_BADGE_ICONS = {
  verified: 'verified',
  developer: 'code',
  early: 'star',
  creator: 'sparkle',
  moderator: 'moderator',
  bot: 'bot',
  premium: 'premium',
} as const satisfies Record<string, IconName>

export type ProfileBadgeId = keyof typeof PROFILE_BADGE_ICONS
