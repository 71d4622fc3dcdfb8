/** Who may do what, computed by the client's own rules from the world's records. */
import {
  canModerate,
  computeBasePermissions,
  computeChannelPermissions,
  type HierarchyContext,
  hasPermission,
  outranksMember,
  PERMISSION_FLAGS,
  type PermissionName,
  parsePermissions,
  permissionMask,
  resolveOverwrite,
} from '@kelva/contract/permissions'
import type { Snowflake } from '@kelva/contract/records'
import { isAdult } from './ages'
import { forbidden, hierarchy, missingPermission, unknown } from './refusals'
import type {
  ChannelState,
  CommunityState,
  ConversationState,
  EventState,
  Membership,
  ThreadState,
  World,
} from './state'

export function hierarchyOf(community: CommunityState): HierarchyContext {
  const roles = [...community.roles.values()].map(({ id, position, permissions }) => ({
    id,
    position,
    permissions: parsePermissions(permissions),
  }))
  return { communityId: community.id, ownerId: community.ownerId, roles }
}

export function communityRights(world: World, community: CommunityState, userId: Snowflake): bigint {
  const member = community.members.get(userId)
  return member ? computeBasePermissions(hierarchyOf(community), member, world.now()) : 0n
}

export function channelRights(
  world: World,
  channel: ChannelState,
  userId: Snowflake,
  thread?: ThreadState | null,
): bigint {
  const community = world.communities.get(channel.communityId)
  const member = community?.members.get(userId)
  if (!community || !member) return 0n
  return computeChannelPermissions(
    hierarchyOf(community),
    member,
    {
      overwrites: channel.overwrites.map(resolveOverwrite),
      thread: thread && { private: thread.type === 'THREAD_PRIVATE', isMember: thread.members.has(userId) },
    },
    world.now(),
  )
}

/** Whether somebody looks after the others, and so reads what is reported. */
export const moderates = (world: World, community: CommunityState, userId: Snowflake): boolean =>
  canModerate(communityRights(world, community, userId))

export const allows = (mask: bigint, ...names: PermissionName[]) =>
  names.every((name) => hasPermission(mask, PERMISSION_FLAGS[name]))

/** In a conversation everybody may do the same, and nobody has a say over the others. */
const CONVERSATION_PERMISSIONS = permissionMask(
  'VIEW_CHANNEL',
  'READ_MESSAGE_HISTORY',
  'SEND_MESSAGES',
  'EMBED_LINKS',
  'ATTACH_FILES',
  'ADD_REACTIONS',
  'USE_EXTERNAL_EMOJIS',
  'SEND_VOICE_MESSAGES',
  'CREATE_POLLS',
)

const READING_PERMISSIONS = permissionMask('VIEW_CHANNEL', 'READ_MESSAGE_HISTORY')

/** Anything that holds messages, as one person sees it. */
export interface Place {
  id: Snowflake
  /** The channel whose overwrites count: for a thread its parent, for a conversation none. */
  channel: ChannelState | null
  thread: ThreadState | null
  conversation: ConversationState | null
  community: CommunityState | null
  rights: bigint
}

/** Finds the channel, thread or conversation, or undefined where the person may not see that it exists. */
export function findListedPlace(world: World, id: Snowflake, userId: Snowflake): Place | undefined {
  const conversation = world.conversations.get(id)
  if (conversation) {
    if (!conversation.memberIds.includes(userId)) return
    const rights = conversation.isClosed ? READING_PERMISSIONS : CONVERSATION_PERMISSIONS
    return { id, channel: null, thread: null, conversation, community: null, rights }
  }
  const thread = world.threads.get(id) ?? null
  const channel = world.channels.get(thread?.parentId ?? id)
  const community = channel && world.communities.get(channel.communityId)
  if (!channel || !community) return
  const rights = channelRights(world, channel, userId, thread)
  return allows(rights, 'VIEW_CHANNEL') ? { id, channel, thread, conversation: null, community, rights } : undefined
}

/** Whether a place is an age-restricted channel or a thread in one. A deleted one may have been. */
const isRestricted = (world: World, id: Snowflake): boolean =>
  !world.conversations.has(id) && world.channels.get(world.threads.get(id)?.parentId ?? id)?.nsfw !== false

/** Only adults read, write, see and hear what is in an age-restricted channel, or was there. */
export const isClosedByAge = (world: World, id: Snowflake, userId: Snowflake): boolean =>
  isRestricted(world, id) && !isAdult(world.accounts.get(userId) ?? { birthDate: null }, world.now())

/** Whether the one channel may show what was written in the other: age-restricted texts stay in such channels. */
export const mayQuote = (world: World, from: Snowflake, to: Snowflake): boolean =>
  !isRestricted(world, from) || isRestricted(world, to)

/** Finds the channel, thread or conversation, or undefined where the person may not see what is in it. */
export function findPlace(world: World, id: Snowflake, userId: Snowflake): Place | undefined {
  const place = findListedPlace(world, id, userId)
  return place && !isClosedByAge(world, id, userId) ? place : undefined
}

/** For what concerns a channel, but not what is in it. */
export function requireListedPlace(world: World, id: Snowflake, userId: Snowflake, ...names: PermissionName[]): Place {
  const place = findListedPlace(world, id, userId)
  if (!place) throw unknown('CHANNEL')
  for (const name of names) if (!allows(place.rights, name)) throw missingPermission(name)
  return place
}

export function requirePlace(world: World, id: Snowflake, userId: Snowflake, ...names: PermissionName[]): Place {
  const place = requireListedPlace(world, id, userId, ...names)
  if (isClosedByAge(world, id, userId)) {
    throw forbidden('Yaş sınırlı kanallar yalnızca 18 yaşından büyüklere açık.', 'AGE_RESTRICTED')
  }
  return place
}

/** Events of a channel are for those who may see it. */
export const seesEvent = (world: World, event: EventState, userId: Snowflake): boolean =>
  Boolean(world.communities.get(event.communityId)?.members.has(userId)) &&
  (!event.channelId || Boolean(findPlace(world, event.channelId, userId)))

export function requireCommunity(world: World, id: Snowflake, userId: Snowflake, ...names: PermissionName[]) {
  const community = world.communities.get(id)
  const member = community?.members.get(userId)
  if (!community || !member) throw unknown('COMMUNITY')
  const rights = communityRights(world, community, userId)
  for (const name of names) if (!allows(rights, name)) throw missingPermission(name)
  return { community, member, rights }
}

/** Finds a member whom the actor may act on. */
export function requireLowerMember(community: CommunityState, actorId: Snowflake, targetId: Snowflake): Membership {
  const actor = community.members.get(actorId)
  const target = community.members.get(targetId)
  if (!actor || !target) throw unknown('USER')
  if (!outranksMember(hierarchyOf(community), actor, target)) throw hierarchy()
  return target
}

/** Everyone who may see what is in a place, or with `findListedPlace` that it exists, whether signed in or not. */
export function audienceOf(world: World, id: Snowflake, find = findPlace): Snowflake[] {
  const conversation = world.conversations.get(id)
  if (conversation) return [...conversation.memberIds]
  const channel = world.channels.get(world.threads.get(id)?.parentId ?? id)
  const members = channel && world.communities.get(channel.communityId)?.members.keys()
  return [...(members ?? [])].filter((userId) => find(world, id, userId))
}
