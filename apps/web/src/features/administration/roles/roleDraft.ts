/** How editing a role changes its record. */

import type { RoleListEntry } from '@kelva/contract/communities'
import { parsePermissions } from '@kelva/contract/permissions'
import { isRoleColor, type ROLE_COLORS } from '@kelva/tokens/roleColors'
import { normalizeHexColor } from '../../../core/account/accents'

export const ROLE_NAME_LENGTH = 100
/** The colour of a role without one of its own. */
const NO_COLOR = 'role-slate' satisfies (typeof ROLE_COLORS)[number]

export interface RoleDraft {
  name: string
  /** A role colour, or whatever was typed as one. */
  color: string
  hoist: boolean
  mentionable: boolean
  permissions: bigint
}

export const toRoleDraft = (role: RoleListEntry): RoleDraft => ({
  name: role.name,
  color: role.color ?? NO_COLOR,
  hoist: role.hoist,
  mentionable: role.mentionable,
  permissions: parsePermissions(role.permissions),
})

/** The colour as it is stored: a name of the palette or #rrggbb; null for what is no colour. */
export const storedRoleColor = (color: string): string | null =>
  isRoleColor(color) ? color : (normalizeHexColor(color)?.toLowerCase() ?? null)

export type RoleProblem = 'nameRequired' | 'nameTooLong' | 'colorInvalid'

export function roleProblems(role: RoleListEntry, { name, color }: RoleDraft): RoleProblem[] {
  if (role.isEveryone) return []
  const { length } = name.trim()
  const problems: (RoleProblem | false)[] = [
    length === 0 && 'nameRequired',
    length > ROLE_NAME_LENGTH && 'nameTooLong',
    storedRoleColor(color) === null && 'colorInvalid',
  ]
  return problems.filter((problem) => problem !== false)
}

/** The request's body: the changed fields alone, since other administrators may be changing the rest. */
export function buildRolePatch(role: RoleListEntry, draft: RoleDraft) {
  const { name, color, hoist, mentionable, permissions } = toRoleDraft(role)
  const typedName = draft.name.trim()
  const typedColor = storedRoleColor(draft.color) ?? draft.color.trim()
  return {
    ...(draft.permissions !== permissions && { permissions: String(draft.permissions) }),
    ...(!role.isEveryone && {
      ...(typedName !== name && { name: typedName }),
      ...(typedColor !== storedRoleColor(color) && { color: typedColor }),
      ...(draft.hoist !== hoist && { hoist: draft.hoist }),
      ...(draft.mentionable !== mentionable && { mentionable: draft.mentionable }),
    }),
  }
}
