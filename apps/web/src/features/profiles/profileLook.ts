/** How profiles look: their colour, the texts of badges, and the cosmetics that the person wears. */

import { type EquippedCosmetics, isCosmeticVariant } from '@kelva/contract/cosmetics'
import { hasUserFlag, type UserFlags } from '@kelva/contract/permissions'
import type { LocaleCode, PresenceActivity } from '@kelva/contract/records'
import { isHexColor } from '@kelva/contract/validators'
import type { IconName, ProfileBadge, SceneKind } from '@kelva/ui'
import { PROFILE_BADGE_ICONS, type ProfileBadgeId } from '@kelva/ui/profileBadges'
import type { TFunction } from 'i18next'
import type { CSSProperties } from 'react'

type BadgeId = ProfileBadgeId | 'staff'

/** The flags with a badge, in the order in which they are shown. */
const FLAG_BADGES: readonly (readonly [keyof typeof UserFlags, BadgeId])[] = [
  ['STAFF', 'staff'],
  ['VERIFIED', 'verified'],
  ['VERIFIED_DEV', 'developer'],
  ['CREATOR', 'creator'],
  ['EARLY_MEMBER', 'early'],
  ['MODERATOR_PROGRAM', 'moderator'],
  ['BOT', 'bot'],
]

export const BADGE_ICONS: Readonly<Record<BadgeId, IconName>> = { ...PROFILE_BADGE_ICONS, staff: 'shield' }

/** The badges for somebody's flags, given as bits or by name. */
export function profileBadgeIds(flags: number | readonly string[] | null | undefined): BadgeId[] {
  return FLAG_BADGES.filter(([flag]) =>
    typeof flags === 'object' ? flags?.includes(flag) : hasUserFlag(flags, flag),
  ).map(([, id]) => id)
}

/** The same badges in the form of the profile card. */
export function profileBadges(
  flags: number | readonly string[] | null | undefined,
  staffLabel: string,
): (ProfileBadgeId | ProfileBadge)[] {
  return profileBadgeIds(flags).map((id) => (id === 'staff' ? { id, icon: BADGE_ICONS.staff, label: staffLabel } : id))
}

/** The badge from the market that somebody wears; none or one. `t` translates the `social` texts. */
export function cosmeticBadge(
  cosmetics: EquippedCosmetics | null | undefined,
  t: TFunction,
  language: LocaleCode,
): ProfileBadge[] {
  const badge = cosmetics?.badge
  if (!badge) return []
  const name = (language === 'en' && badge.name.en) || badge.name.tr
  return [{ id: `zel:${badge.sku}`, icon: badge.icon as IconName, label: t('badges.zel', { name }) }]
}

/** The classes for the root of a profile, which style its name, avatar and banner. */
export function cosmeticClasses(cosmetics: EquippedCosmetics | null | undefined): string | undefined {
  const worn = [
    ['NAME_COLOR', 'cos-name', cosmetics?.nameColor],
    ['FRAME', 'cos-frame', cosmetics?.frame],
    ['PROFILE_EFFECT', 'cos-effect', cosmetics?.effect],
  ] as const
  const classes = worn.flatMap(([type, name, look]) =>
    look && isCosmeticVariant(type, look.variant) ? [name, `${name}--${look.variant}`] : [],
  )
  return classes.join(' ') || undefined
}

export function profileAccentStyle(color: string | null | undefined): CSSProperties | undefined {
  return color && isHexColor(color) ? ({ '--profile-accent': color } as CSSProperties) : undefined
}

const ACTIVITY_SCENES: Record<PresenceActivity['type'], SceneKind> = {
  playing: 'peaks',
  streaming: 'arena',
  listening: 'dusk',
  watching: 'city',
  coding: 'nebula',
  voice: 'aurora',
  custom: 'ocean',
}

/** The picture behind an activity. */
export const sceneForActivity = (type: PresenceActivity['type']): SceneKind => ACTIVITY_SCENES[type] ?? 'peaks'
