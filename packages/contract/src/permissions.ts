/**
 * The permission model: 44 named flags granted by roles and changed by channel overwrites, the role hierarchy, and the
 * badge bits of users. Masks are 64-bit integers here and decimal strings in records.
 */
import type { IsoTime, PermissionOverwrite, Snowflake } from './records'

/** In bit order: the flag at index i is bit i. */
export const PERMISSION_NAMES = [
  'VIEW_CHANNEL',
  'MANAGE_CHANNELS',
  'MANAGE_ROLES',
  'MANAGE_EMOJIS',
  'VIEW_AUDIT_LOG',
  'MANAGE_WEBHOOKS',
  'MANAGE_COMMUNITY',
  'MANAGE_EVENTS',
  'CREATE_EVENTS',
  'CREATE_INVITE',
  'CHANGE_NICKNAME',
  'MANAGE_NICKNAMES',
  'KICK_MEMBERS',
  'BAN_MEMBERS',
  'MODERATE_MEMBERS',
  'SEND_MESSAGES',
  'SEND_MESSAGES_IN_THREADS',
  'CREATE_PUBLIC_THREADS',
  'CREATE_PRIVATE_THREADS',
  'EMBED_LINKS',
  'ATTACH_FILES',
  'ADD_REACTIONS',
  'USE_EXTERNAL_EMOJIS',
  'MENTION_EVERYONE',
  'MANAGE_MESSAGES',
  'MANAGE_THREADS',
  'READ_MESSAGE_HISTORY',
  'SEND_VOICE_MESSAGES',
  'CREATE_POLLS',
  'BYPASS_SLOWMODE',
  'CONNECT',
  'SPEAK',
  'VIDEO',
  'STREAM',
  'USE_VOICE_ACTIVITY',
  'PRIORITY_SPEAKER',
  'MUTE_MEMBERS',
  'DEAFEN_MEMBERS',
  'MOVE_MEMBERS',
  'REQUEST_TO_SPEAK',
  'ADMINISTRATOR',
  'MANAGE_BOARDS',
  'RECORD_VOICE',
  'HOST_CINEMA',
] as const

export type PermissionName = (typeof PERMISSION_NAMES)[number]

export const PERMISSION_FLAGS = Object.fromEntries(
  PERMISSION_NAMES.map((name, bit) => [name, 1n << BigInt(bit)]),
) as Record<PermissionName, bigint>

/** The union of the named flags. */
export function permissionMask(...names: PermissionName[]): bigint {
  return names.reduce((mask, name) => mask | PERMISSION_FLAGS[name], 0n)
}

export const ALL_PERMISSIONS = permissionMask(...PERMISSION_NAMES)
/** All that a timed-out member keeps. */
export const TIMEOUT_PERMISSIONS = permissionMask('VIEW_CHANNEL', 'READ_MESSAGE_HISTORY')
/** Without effect in a channel where the member cannot write. */
export const SEND_DEPENDENT_PERMISSIONS = permissionMask(
  'SEND_MESSAGES_IN_THREADS',
  'MENTION_EVERYONE',
  'ATTACH_FILES',
  'EMBED_LINKS',
)
/** The only flags that a channel overwrite may allow or deny. */
export const CHANNEL_OVERWRITE_PERMISSIONS =
  ALL_PERMISSIONS &
  ~permissionMask(
    'MANAGE_EMOJIS',
    'VIEW_AUDIT_LOG',
    'MANAGE_COMMUNITY',
    'CHANGE_NICKNAME',
    'MANAGE_NICKNAMES',
    'KICK_MEMBERS',
    'BAN_MEMBERS',
    'MODERATE_MEMBERS',
    'ADMINISTRATOR',
    'MANAGE_BOARDS',
  )

/** Any of them opens the queue of reports and what is known of members. */
const MODERATION_PERMISSIONS = permissionMask('MANAGE_MESSAGES', 'KICK_MEMBERS', 'BAN_MEMBERS', 'MODERATE_MEMBERS')

export interface HierarchyRole {
  id: Snowflake
  permissions: bigint
  position: number
}

export interface HierarchyContext {
  communityId: Snowflake
  ownerId: Snowflake
  /** A list that is not changed in place, or a map by identifier. The @everyone role has the community's identifier. */
  roles: readonly HierarchyRole[] | ReadonlyMap<Snowflake, HierarchyRole>
}

export interface PermissionMember {
  userId: Snowflake
  roleIds: readonly Snowflake[]
  timeoutUntil?: Date | IsoTime | number | null
}

/** A channel overwrite with its masks parsed. */
export interface ResolvedOverwrite {
  targetId: Snowflake
  targetType: 'ROLE' | 'MEMBER'
  allow: bigint
  deny: bigint
}

export interface PermissionChannel {
  overwrites: readonly ResolvedOverwrite[]
  thread?: { private: boolean; isMember: boolean } | null
}

/** True when `mask` holds every bit of `flags`. */
export function hasPermission(mask: bigint, flags: bigint): boolean {
  return (mask & flags) === flags
}

/** Whether a community mask lets somebody look after the others. */
export function canModerate(mask: bigint): boolean {
  return (mask & MODERATION_PERMISSIONS) !== 0n
}

/** Reads a mask from a record; unknown bits are dropped. */
export function parsePermissions(text: string | null | undefined): bigint {
  return text ? BigInt(text) & ALL_PERMISSIONS : 0n
}

export function resolveOverwrite(overwrite: PermissionOverwrite): ResolvedOverwrite {
  return {
    targetId: overwrite.id,
    targetType: overwrite.type,
    allow: BigInt(overwrite.allow || 0),
    deny: BigInt(overwrite.deny || 0),
  }
}

export function isTimedOut(member: PermissionMember, now: Date | number = Date.now()): boolean {
  const until = member.timeoutUntil
  return until != null && new Date(until).getTime() > Number(now)
}

const indexes = new WeakMap<readonly HierarchyRole[], ReadonlyMap<Snowflake, HierarchyRole>>()

function rolesById(context: HierarchyContext): ReadonlyMap<Snowflake, HierarchyRole> {
  const { roles } = context
  if ('get' in roles) return roles
  let index = indexes.get(roles)
  if (!index) {
    index = new Map(roles.map((role) => [role.id, role]))
    indexes.set(roles, index)
  }
  return index
}

function rolePermissions(context: HierarchyContext, member: PermissionMember): bigint {
  const roles = rolesById(context)
  return member.roleIds.reduce(
    (mask, id) => mask | (roles.get(id)?.permissions ?? 0n),
    roles.get(context.communityId)?.permissions ?? 0n,
  )
}

/** What a member may do in the community as a whole. */
export function computeBasePermissions(
  context: HierarchyContext,
  member: PermissionMember,
  now: Date | number = Date.now(),
): bigint {
  if (member.userId === context.ownerId) return ALL_PERMISSIONS
  const granted = rolePermissions(context, member)
  const mask = hasPermission(granted, PERMISSION_FLAGS.ADMINISTRATOR) ? ALL_PERMISSIONS : granted
  return isTimedOut(member, now) ? mask & TIMEOUT_PERMISSIONS : mask
}

/** Applies @everyone's overwrite, then those of the member's roles together, then the member's own. */
export function applyOverwrites(
  mask: bigint,
  context: HierarchyContext,
  member: PermissionMember,
  overwrites: readonly ResolvedOverwrite[],
): bigint {
  let everyone: ResolvedOverwrite | undefined
  let own: ResolvedOverwrite | undefined
  let allow = 0n
  let deny = 0n
  for (const overwrite of overwrites) {
    if (overwrite.targetType === 'MEMBER') {
      if (overwrite.targetId === member.userId) own ??= overwrite
    } else if (overwrite.targetId === context.communityId) {
      everyone ??= overwrite
    } else if (member.roleIds.includes(overwrite.targetId)) {
      allow |= overwrite.allow
      deny |= overwrite.deny
    }
  }
  let result = mask
  if (everyone) result = (result & ~everyone.deny) | everyone.allow
  result = (result & ~deny) | allow
  if (own) result = (result & ~own.deny) | own.allow
  return result
}

/** What a member may do in one channel. */
export function computeChannelPermissions(
  context: HierarchyContext,
  member: PermissionMember,
  channel: PermissionChannel,
  now: Date | number = Date.now(),
): bigint {
  if (member.userId === context.ownerId) return ALL_PERMISSIONS
  const granted = rolePermissions(context, member)
  const timedOut = isTimedOut(member, now)
  if (hasPermission(granted, PERMISSION_FLAGS.ADMINISTRATOR)) return timedOut ? TIMEOUT_PERMISSIONS : ALL_PERMISSIONS

  let mask = applyOverwrites(granted, context, member, channel.overwrites)
  if (!hasPermission(mask, PERMISSION_FLAGS.VIEW_CHANNEL)) return 0n
  const hiddenThread = channel.thread?.private && !channel.thread.isMember
  if (hiddenThread && !hasPermission(mask, PERMISSION_FLAGS.MANAGE_THREADS)) return 0n
  if (!hasPermission(mask, PERMISSION_FLAGS.SEND_MESSAGES)) mask &= ~SEND_DEPENDENT_PERMISSIONS
  return timedOut ? mask & TIMEOUT_PERMISSIONS : mask
}

/** The highest position among the member's roles; unbounded for the owner. */
export function memberRank(context: HierarchyContext, member: PermissionMember): number {
  if (member.userId === context.ownerId) return Number.POSITIVE_INFINITY
  const roles = rolesById(context)
  return member.roleIds.reduce((rank, id) => Math.max(rank, roles.get(id)?.position ?? 0), 0)
}

/** Whether one member may act on another. */
export function outranksMember(context: HierarchyContext, actor: PermissionMember, target: PermissionMember): boolean {
  if (target.userId === context.ownerId || target.userId === actor.userId) return false
  return memberRank(context, actor) > memberRank(context, target)
}

/** Whether a member may edit a role. */
export function outranksRole(
  context: HierarchyContext,
  actor: PermissionMember,
  role: Pick<HierarchyRole, 'id' | 'position'>,
): boolean {
  return memberRank(context, actor) > (role.id === context.communityId ? 0 : role.position)
}

/** Nobody hands out what they do not hold, except owners and administrators. */
export function canGrantPermissions(actorMask: bigint, requested: bigint, isOwner: boolean): boolean {
  return isOwner || hasPermission(actorMask, PERMISSION_FLAGS.ADMINISTRATOR) || hasPermission(actorMask, requested)
}

// ── Overwrite editor ────────────────────────────────────────────────────────────────────────────────────────────────

export type OverwriteState = 'inherit' | 'allow' | 'deny'

/** Whether two lists mean the same: order and entries without effect do not count. */
export function sameOverwrites(a: readonly ResolvedOverwrite[], b: readonly ResolvedOverwrite[]): boolean {
  const left = effectiveOverwrites(a)
  const right = effectiveOverwrites(b)
  if (left.size !== right.size) return false
  return [...left].every(([key, overwrite]) => {
    const other = right.get(key)
    return other?.allow === overwrite.allow && other.deny === overwrite.deny
  })
}

function effectiveOverwrites(overwrites: readonly ResolvedOverwrite[]): Map<string, ResolvedOverwrite> {
  return new Map(
    overwrites
      .filter((overwrite) => overwrite.allow !== 0n || overwrite.deny !== 0n)
      .map((overwrite) => [`${overwrite.targetType}:${overwrite.targetId}`, overwrite]),
  )
}

type OverwriteMasks = Pick<ResolvedOverwrite, 'allow' | 'deny'>

export function overwriteState(overwrite: OverwriteMasks | null | undefined, flag: bigint): OverwriteState {
  if (!overwrite) return 'inherit'
  if (hasPermission(overwrite.allow, flag)) return 'allow'
  return hasPermission(overwrite.deny, flag) ? 'deny' : 'inherit'
}

export function setOverwriteState<Overwrite extends OverwriteMasks>(
  overwrite: Overwrite,
  flag: bigint,
  state: OverwriteState,
): Overwrite {
  return {
    ...overwrite,
    allow: state === 'allow' ? overwrite.allow | flag : overwrite.allow & ~flag,
    deny: state === 'deny' ? overwrite.deny | flag : overwrite.deny & ~flag,
  }
}

// ── User badges ─────────────────────────────────────────────────────────────────────────────────────────────────────

export const UserFlags = {
  STAFF: 1,
  VERIFIED_DEV: 2,
  EARLY_MEMBER: 4,
  CREATOR: 8,
  BOT: 16,
  VERIFIED: 32,
  MODERATOR_PROGRAM: 64,
} as const

export function hasUserFlag(flags: number | null | undefined, name: keyof typeof UserFlags): boolean {
  return ((flags ?? 0) & UserFlags[name]) !== 0
}
