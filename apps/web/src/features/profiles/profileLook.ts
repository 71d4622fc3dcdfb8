/** How profiles are coloured, and what their badges and dates say. */
import type { ProfileBadge, ProfileBadgeId } from '@kelva/ui'
import type { CSSProperties } from 'react'
import { hasUserFlag, type UserFlags } from '../../core/domain/permissions'
import { isHexColor } from '../../core/domain/validators'

/** The flags that give a badge, in the order in which they are shown. */
const FLAG_BADGES: readonly (readonly [keyof typeof UserFlags, ProfileBadgeId | 'staff'])[] = [
  ['STAFF', 'staff'],
  ['VERIFIED', 'verified'],
  ['VERIFIED_DEV', 'developer'],
  ['CREATOR', 'creator'],
  ['EARLY_MEMBER', 'early'],
  ['MODERATOR_PROGRAM', 'moderator'],
  ['BOT', 'bot'],
]

/** The badges of somebody's flags, given as their bits or by name. */
export function profileBadges(
  flags: number | readonly string[] | null | undefined,
  staffLabel: string,
): (ProfileBadgeId | ProfileBadge)[] {
  return FLAG_BADGES.filter(([flag]) =>
    typeof flags === 'object' ? flags?.includes(flag) : hasUserFlag(flags, flag),
  ).map(([, id]) => (id === 'staff' ? { id, icon: 'shield', label: staffLabel } : id))
}

export function profileAccentStyle(color: string | null | undefined): CSSProperties | undefined {
  return color && isHexColor(color) ? ({ '--profile-accent': color } as CSSProperties) : undefined
}
