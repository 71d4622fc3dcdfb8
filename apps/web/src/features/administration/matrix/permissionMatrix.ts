/** The permissions of each role alone, in the whole community or in one channel, with the reason. */
import {
  applyOverwrites,
  computeChannelPermissions,
  hasPermission,
  PERMISSION_FLAGS,
  type PermissionName,
  type ResolvedOverwrite,
} from '@kelva/contract/permissions'
import type { Role, Snowflake } from '@kelva/contract/records'

/** Each reason has a text of its own, and says whether the role has the permission. */
export const CELL_KINDS = {
  admin: { isAllowed: true, glyph: 'admin' },
  role: { isAllowed: true, glyph: 'allow' },
  everyone: { isAllowed: true, glyph: 'allow' },
  'overwrite-allow-everyone': { isAllowed: true, glyph: 'ow-allow' },
  'overwrite-allow-role': { isAllowed: true, glyph: 'ow-allow' },
  'overwrite-deny-everyone': { isAllowed: false, glyph: 'ow-deny' },
  'overwrite-deny-role': { isAllowed: false, glyph: 'ow-deny' },
  'implicit-view': { isAllowed: false, glyph: 'implicit' },
  'implicit-send': { isAllowed: false, glyph: 'implicit' },
  none: { isAllowed: false, glyph: 'none' },
} as const

export type CellSource = keyof typeof CELL_KINDS
export type CellGlyph = (typeof CELL_KINDS)[CellSource]['glyph']

export interface MatrixRole extends Pick<Role, 'id' | 'name' | 'color' | 'position' | 'isEveryone'> {
  permissions: bigint
}

export interface MatrixRow {
  name: PermissionName
  /** One for each role, in their order. */
  cells: readonly CellSource[]
}

interface MatrixInput {
  communityId: Snowflake
  roles: readonly MatrixRole[]
  /** Those of a channel; none for the whole community. */
  overwrites: readonly ResolvedOverwrite[] | null
  names: readonly PermissionName[]
}

/** A member who has only the role of a column. Never an owner. */
const MATRIX_MEMBER_ID = 'matrix-member'

export function buildPermissionMatrix(input: MatrixInput): { roles: MatrixRole[]; rows: MatrixRow[] } {
  const roles = input.roles.toSorted(compareRoles)
  const columns = roles.map((role) => columnOf(role, input))
  const rows = input.names.map((name) => ({ name, cells: columns.map((cell) => cell(PERMISSION_FLAGS[name])) }))
  return { roles, rows }
}

/** Highest first, @everyone last. */
function compareRoles(a: MatrixRole, b: MatrixRole): number {
  if (a.isEveryone !== b.isEveryone) return a.isEveryone ? 1 : -1
  return b.position - a.position || (a.id < b.id ? -1 : 1)
}

/** Prepares what all cells of a column share, and returns the function that fills one of them. */
function columnOf(role: MatrixRole, { communityId, roles, overwrites }: MatrixInput): (flag: bigint) => CellSource {
  const everyone = roles.find(({ isEveryone }) => isEveryone)?.permissions ?? 0n
  const own = role.isEveryone ? 0n : role.permissions
  if (hasPermission(everyone | own, PERMISSION_FLAGS.ADMINISTRATOR)) return () => 'admin'

  const granted = (flag: bigint): CellSource => {
    if (hasPermission(own, flag)) return 'role'
    return hasPermission(everyone, flag) ? 'everyone' : 'none'
  }
  if (!overwrites) return granted

  const context = { communityId, ownerId: '', roles }
  const member = { userId: MATRIX_MEMBER_ID, roleIds: role.isEveryone ? [] : [role.id] }
  const effective = computeChannelPermissions(context, member, { overwrites })
  const isVisible = hasPermission(
    applyOverwrites(everyone | own, context, member, overwrites),
    PERMISSION_FLAGS.VIEW_CHANNEL,
  )
  const overwriteOf = (id: Snowflake) =>
    overwrites.find(({ targetId, targetType }) => targetType === 'ROLE' && targetId === id)
  const ofEveryone = overwriteOf(communityId)
  const ofRole = role.isEveryone ? undefined : overwriteOf(role.id)

  return (flag) => {
    const source = overwritten(ofRole, 'role', flag) ?? overwritten(ofEveryone, 'everyone', flag) ?? granted(flag)
    // Without seeing the channel, or writing in it, other permissions have no effect there.
    const isLost = CELL_KINDS[source].isAllowed && !hasPermission(effective, flag)
    if (isLost) return isVisible ? 'implicit-send' : 'implicit-view'
    return source
  }
}

/** An overwrite's effect on a flag; one that both allows and denies it allows it. */
function overwritten(
  overwrite: ResolvedOverwrite | undefined,
  target: 'role' | 'everyone',
  flag: bigint,
): CellSource | null {
  if (!overwrite) return null
  if (hasPermission(overwrite.allow, flag)) return `overwrite-allow-${target}`
  return hasPermission(overwrite.deny, flag) ? `overwrite-deny-${target}` : null
}
