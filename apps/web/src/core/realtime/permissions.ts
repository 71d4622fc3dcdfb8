/** What the signed-in user may do, read from the realtime state. A role preview changes what is shown, never who outranks whom. */
import {
  computeBasePermissions,
  computeChannelPermissions,
  type HierarchyContext,
  type HierarchyRole,
  hasPermission,
  outranksMember,
  outranksRole,
  PERMISSION_FLAGS,
  type PermissionMember,
  type PermissionName,
  parsePermissions,
  type ResolvedOverwrite,
  resolveOverwrite,
} from '@kelva/contract/permissions'
import type { Channel, Member, PermissionOverwrite, Role, Snowflake, StoredCommunity } from '@kelva/contract/records'
import { type GatewayState, type RolePreview, useGatewayStore } from './store'

/** Never an owner's id, so that owners preview as ordinary members too. */
const PREVIEW_MEMBER_ID = 'role-preview'

// Parsed forms live as long as the records they come from: sidebars ask for hundreds of masks at every event.
const parsedRoles = new WeakMap<Role, HierarchyRole>()
const parsedOverwrites = new WeakMap<readonly PermissionOverwrite[], readonly ResolvedOverwrite[]>()
const contexts = new WeakMap<StoredCommunity, { roles: GatewayState['roles']; context: StoredHierarchy }>()

export interface StoredHierarchy extends HierarchyContext {
  roles: readonly HierarchyRole[]
}

function parsedOnce<Source extends object, Parsed>(
  cache: WeakMap<Source, Parsed>,
  source: Source,
  parse: (source: Source) => Parsed,
): Parsed {
  let parsed = cache.get(source)
  if (parsed === undefined) {
    parsed = parse(source)
    cache.set(source, parsed)
  }
  return parsed
}

/** A community's roles as the permission rules want them, or null for an unknown community. */
export function hierarchyContext(state: GatewayState, communityId: Snowflake): StoredHierarchy | null {
  const community = state.communities[communityId]
  if (!community) return null
  const known = contexts.get(community)
  if (known?.roles === state.roles) return known.context
  const context = {
    communityId,
    ownerId: community.ownerId,
    roles: storedRoles(state, community).map((role) =>
      parsedOnce(parsedRoles, role, ({ id, position, permissions }) => ({
        id,
        position,
        permissions: parsePermissions(permissions),
      })),
    ),
  }
  contexts.set(community, { roles: state.roles, context })
  return context
}

function storedRoles(state: GatewayState, community: StoredCommunity): Role[] {
  return community.roleIds.flatMap((id) => state.roles[id] ?? [])
}

/** Highest position first. Builds a new list at every call: memoise it outside of store selectors. */
export function rolesByPosition(state: GatewayState, communityId: Snowflake): Role[] {
  const community = state.communities[communityId]
  return community ? storedRoles(state, community).sort((a, b) => b.position - a.position) : []
}

/** The member whose permissions are shown: the user, or the previewed roles. */
export function selfPermissionMember(
  state: GatewayState,
  community: StoredCommunity,
  userId: Snowflake,
): PermissionMember {
  const preview = state.rolePreview
  if (preview?.communityId === community.id) {
    return { userId: PREVIEW_MEMBER_ID, roleIds: preview.roleIds, timeoutUntil: null }
  }
  return realMember(community, userId)
}

function realMember({ member }: StoredCommunity, userId: Snowflake): PermissionMember {
  return { userId, roleIds: member.roleIds, timeoutUntil: member.timeoutUntil }
}

export function selectCommunityPermissions(state: GatewayState, communityId: Snowflake): bigint {
  const context = hierarchyContext(state, communityId)
  if (!context || !state.me) return 0n
  return computeBasePermissions(context, selfPermissionMember(state, state.communities[communityId]!, state.me.id))
}

interface ChannelMask {
  context: StoredHierarchy
  userId: Snowflake
  /** The previewed roles, or the user's own member record. */
  subject: RolePreview | Member
  mask: bigint
}

const channelMasks = new WeakMap<readonly PermissionOverwrite[], ChannelMask>()

/** The signed-in user's mask. Cheap to ask at every event: it is computed again only when what it needs has changed. */
export function selectChannelPermissions(state: GatewayState, channelId: Snowflake): bigint {
  const channel = state.channels[channelId]
  const community = channel?.communityId ? state.communities[channel.communityId] : undefined
  const context = community && hierarchyContext(state, community.id)
  if (!context || !state.me) return 0n
  const { overwrites } = (isThread(channel!) && channel!.parentId && state.channels[channel!.parentId]) || channel!
  const userId = state.me.id
  const subject = isPreviewingRoles(state, community.id) ? state.rolePreview! : community.member
  const known = channelMasks.get(overwrites)
  if (known?.context === context && known.userId === userId && known.subject === subject) return known.mask

  const member = selfPermissionMember(state, community, userId)
  const mask = computeChannelPermissions(context, member, {
    overwrites: parsedOnce(parsedOverwrites, overwrites, (list) => list.map(resolveOverwrite)),
  })
  // A timeout ends by time alone, without any event.
  if (!member.timeoutUntil) channelMasks.set(overwrites, { context, userId, subject, mask })
  return mask
}

export function isThread(channel: { type: string }): boolean {
  return channel.type === 'THREAD_PUBLIC' || channel.type === 'THREAD_PRIVATE'
}

export function selectHasChannelPermission(state: GatewayState, channelId: Snowflake, name: PermissionName): boolean {
  return hasPermission(selectChannelPermissions(state, channelId), PERMISSION_FLAGS[name])
}

export function hasCommunityPermission(state: GatewayState, communityId: Snowflake, name: PermissionName): boolean {
  return hasPermission(selectCommunityPermissions(state, communityId), PERMISSION_FLAGS[name])
}

export function isPreviewingRoles(state: GatewayState, communityId: Snowflake): boolean {
  return state.rolePreview?.communityId === communityId
}

/** Whether the user may give or take a role. Integrations manage some roles; callers leave those out. */
export function canAssignRole(
  state: GatewayState,
  communityId: Snowflake,
  role: Pick<Role, 'id' | 'position'>,
): boolean {
  const context = hierarchyContext(state, communityId)
  if (!context || !state.me) return false
  return (
    hasCommunityPermission(state, communityId, 'MANAGE_ROLES') &&
    outranksRole(context, realMember(state.communities[communityId]!, state.me.id), role)
  )
}

export function selfOutranksMember(state: GatewayState, communityId: Snowflake, target: PermissionMember): boolean {
  const context = hierarchyContext(state, communityId)
  if (!context || !state.me) return false
  return outranksMember(context, realMember(state.communities[communityId]!, state.me.id), target)
}

/** Whether @everyone is kept out of a community channel. */
export function isPrivateChannel(channel: Pick<Channel, 'communityId' | 'overwrites'>): boolean {
  const everyone = channel.overwrites.find(({ type, id }) => type === 'ROLE' && id === channel.communityId)
  return everyone !== undefined && hasPermission(parsePermissions(everyone.deny), PERMISSION_FLAGS.VIEW_CHANNEL)
}

export function useCommunityPermissions(communityId: Snowflake): bigint {
  return useGatewayStore((state) => selectCommunityPermissions(state, communityId))
}

export function useHasCommunityPermission(communityId: Snowflake, name: PermissionName): boolean {
  return useGatewayStore((state) => hasCommunityPermission(state, communityId, name))
}

export function useIsCommunityOwner(communityId: Snowflake): boolean {
  return useGatewayStore((state) => !!state.me && state.communities[communityId]?.ownerId === state.me.id)
}
