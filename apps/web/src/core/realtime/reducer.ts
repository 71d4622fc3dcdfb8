/** How each gateway event changes the realtime state. Events that are not listed here belong to features. */

import type { GatewayEvent, GatewayEventName, GatewayEvents } from '@kelva/contract/gatewayEvents'
import type { Channel, DmChannel, Member, NotificationCounts, Role, Snowflake, Thread } from '@kelva/contract/records'
import { maxSnowflake } from '@kelva/contract/snowflake'
import { StateChange } from './change'
import { carryChannelIndex, channelsOfCommunity } from './channelIndex'
import { ingestCall, ingestCommunity, mergeRailLayout, removeCommunity } from './ready'
import type { GatewayState } from './store'
import { bumpUnreadCounts, hasCounts } from './unreadNotifications'

/**
 * A typing entry holds the time at which it runs out, not when it began: an event at 1000 is
 * stored as 9000. No handler here removes an entry when that time passes, so readers have to
 * compare it with the clock.
 */
const TYPING_MS = 8000

/**
 * What the handlers need from outside the state. It is passed in, so the same state, events and
 * circumstances give the same result.
 */
export interface DispatchCircumstances {
  /** Milliseconds since 1970. */
  now: number
  isUserMuted: (userId: Snowflake) => boolean
}

/** The next state, or the very same one when the events change nothing here. */
export function reduceDispatch<State extends GatewayState>(
  state: State,
  events: readonly GatewayEvent[],
  circumstances: DispatchCircumstances,
): State {
  // One change spans the whole batch, so a handler sees what the events before it did. Handlers
  // must read `change.state` and not the `state` given here.
  const change = new StateChange(state)
  for (const [name, data] of events) {
    // Events without a handler are passed over. The own-property check also keeps a name such as
    // `toString` from reaching a function that every object inherits.
    if (Object.hasOwn(handlers, name)) (handlers[name] as Handler<unknown>)(change, data, circumstances)
  }
  return change.state
}

/**
 * Handlers work by writing to `change`; what they return is ignored.
 */
type Handler<Data> = (change: StateChange, data: Data, circumstances: DispatchCircumstances) => void

const handlers: { [Name in GatewayEventName]?: Handler<GatewayEvents[Name]> } = {
  USER_UPDATE(change, user) {
    change.put('users', user.id, user)
    const { me } = change.state
    // Merged rather than replaced, so fields that the event lacks stay on the own record.
    if (me?.id === user.id) change.set('me', { ...me, ...user })
  },

  // Leaves the rail alone: `communityOrder` and `railFolders` are separate parts of the state,
  // which RAIL_LAYOUT_UPDATE sets.
  USER_SETTINGS_UPDATE: (change, settings) => change.set('settings', settings),

  RAIL_LAYOUT_UPDATE: mergeRailLayout,

  PRESENCE_UPDATE: (change, presence) => change.put('presences', presence.userId, presence),

  RELATIONSHIP_ADD(change, relationship) {
    change.put('relationships', relationship.user.id, relationship)
    change.put('users', relationship.user.id, relationship.user)
  },

  RELATIONSHIP_REMOVE: (change, { userId }) => change.remove('relationships', userId),

  COMMUNITY_CREATE(change, community) {
    ingestCommunity(change, community)
    const { communityOrder } = change.state
    // A community that is announced again keeps its place in the rail; a new one goes to the end.
    if (!communityOrder.includes(community.id)) change.set('communityOrder', [...communityOrder, community.id])
  },

  COMMUNITY_UPDATE(change, fields) {
    const community = change.state.communities[fields.id]
    if (!community) return
    // Only the server's own count is meaningful; edits are announced without one.
    const onlineCount = fields.onlineCount || community.onlineCount
    // A merge, because the stored record also holds `roleIds` and the own member, which an event
    // without them must not wipe out.
    change.put('communities', fields.id, { ...community, ...fields, onlineCount })
  },

  COMMUNITY_DELETE: (change, { id }) => removeCommunity(change, id),

  COMMUNITY_ROLE_CREATE: putRole,
  COMMUNITY_ROLE_UPDATE: putRole,

  // A role id is held in four places: the role map, the community's list, the own member and the
  // loaded members. All are cleared, so no list points to a role that is gone.
  COMMUNITY_ROLE_DELETE(change, { communityId, roleId }) {
    change.remove('roles', roleId)
    const without = (roleIds: Snowflake[]) => roleIds.filter((id) => id !== roleId)
    const community = change.state.communities[communityId]
    if (community && (community.roleIds.includes(roleId) || community.member.roleIds.includes(roleId))) {
      const member = { ...community.member, roleIds: without(community.member.roleIds) }
      change.put('communities', communityId, { ...community, roleIds: without(community.roleIds), member })
    }
    const members = Object.entries(change.state.members[communityId] ?? {})
    // When no loaded member had the role, the member map stays the same object and its readers see
    // no change.
    if (!members.some(([, member]) => member.roleIds.includes(roleId))) return
    const changed = members.map(([userId, member]) => [
      userId,
      member.roleIds.includes(roleId) ? { ...member, roleIds: without(member.roleIds) } : member,
    ])
    change.put('members', communityId, Object.fromEntries(changed))
  },

  COMMUNITY_MEMBER_ADD(change, member) {
    // Has to be read before putMember stores the member. Afterwards everyone would look known and
    // nobody would be counted.
    const known = change.state.members[member.communityId]?.[member.user.id]
    putMember(change, member)
    if (!known) countMembers(change, member.communityId, 1)
  },
  COMMUNITY_MEMBER_UPDATE: putMember,

  COMMUNITY_MEMBER_REMOVE(change, { communityId, user }) {
    const { [user.id]: _left, ...staying } = change.state.members[communityId] ?? {}
    change.put('members', communityId, staying)
    // Counts down even if the member was not among the loaded ones, since the loaded list may be
    // just a part of the community.
    countMembers(change, communityId, -1)
  },

  COMMUNITY_MEMBERS_CHUNK(change, { communityId, members, presences = [] }) {
    const chunk = Object.fromEntries(members.map((member) => [member.user.id, member]))
    // Chunks add to the members loaded so far, and a newer record replaces the older one.
    // `memberCount` stays, because these people did not just join.
    change.put('members', communityId, { ...change.state.members[communityId], ...chunk })
    for (const { user } of members) change.put('users', user.id, user)
    for (const presence of presences) change.put('presences', presence.userId, presence)
  },

  COMMUNITY_EMOJIS_UPDATE(change, { communityId, emojis }) {
    const community = change.state.communities[communityId]
    if (community) change.put('communities', communityId, { ...community, emojis })
  },

  CHANNEL_CREATE: putAnyChannel,
  CHANNEL_UPDATE: putAnyChannel,
  // Threads live in the thread views. A server may still announce other channels under these names.
  THREAD_CREATE: putAnyChannel,
  THREAD_UPDATE: putAnyChannel,

  CHANNEL_DELETE: removeChannel,
  THREAD_DELETE: removeChannel,

  MESSAGE_CREATE(change, message) {
    const { id, channelId, author } = message
    const { channels, privateChannels, typing, readStates, me } = change.state
    const channel = channels[channelId]
    const conversation = privateChannels[channelId]
    // Goes through putChannel so that the channel index is carried to the new map. A plain put
    // would make the next reader scan all channels after each message.
    if (channel) putChannel(change, { ...channel, lastMessageId: id })
    else if (conversation) change.put('privateChannels', channelId, { ...conversation, lastMessageId: id })

    // A message ends its author's typing at once. The map is written only if there was an entry,
    // so other messages do not disturb those who watch it.
    if (author && typing[channelId]?.[author.id] !== undefined) {
      const { [author.id]: _done, ...stillTyping } = typing[channelId]
      change.put('typing', channelId, stillTyping)
    }
    if (!me) return
    if (author?.id === me.id) {
      // Writing in a channel counts as having read it up to the own message, which also clears the
      // mentions.
      change.put('readStates', channelId, { channelId, lastReadMessageId: id, mentionCount: 0 })
    } else if (message.mentionedUserIds?.includes(me.id)) {
      // In a channel without a read state the first mention gives a count of 1 with nothing read.
      // The count grows until an acknowledgement or an own message replaces it.
      const readState = readStates[channelId] ?? { channelId, lastReadMessageId: null, mentionCount: 0 }
      change.put('readStates', channelId, { ...readState, mentionCount: readState.mentionCount + 1 })
    }
  },

  MESSAGE_ACK: (change, readState) => change.put('readStates', readState.channelId, readState),

  TYPING_START(change, { channelId, userId }, { now, isUserMuted }) {
    const { relationships, typing } = change.state
    // People who are blocked or muted leave no entry at all, so views of the typing map need no
    // filter of their own.
    if (relationships[userId]?.type === 'BLOCKED' || isUserMuted(userId)) return
    change.put('typing', channelId, { ...typing[channelId], [userId]: now + TYPING_MS })
  },

  // Keeps each person in at most one voice channel. All channels are searched for the person
  // instead of relying on the previous channel named by the event. Without a `channelId` the
  // person has left, and only the removal happens.
  VOICE_STATE_UPDATE(change, { user, previousChannelId: _previous, channelId, ...fields }) {
    const { users, voice } = change.state
    // Merged over the known user, so fields missing from the event survive.
    if (user) change.put('users', user.id, { ...users[user.id], ...user })
    for (const [otherId, states] of Object.entries(voice)) {
      if (otherId === channelId || !(fields.userId in states)) continue
      const { [fields.userId]: _left, ...staying } = states
      change.put('voice', otherId, staying)
    }
    if (channelId) {
      // `voice` was read before the loop, yet this entry is still current because the loop skips
      // `channelId`.
      change.put('voice', channelId, { ...voice[channelId], [fields.userId]: { ...fields, channelId } })
    }
  },

  VOICE_RECORDING_UPDATE(change, { channelId, recording, endedId }) {
    if (recording) return change.put('recordings', channelId, recording)
    // The end of an older recording says nothing about the one that followed it.
    if (!endedId || endedId === change.state.recordings[channelId]?.id) change.remove('recordings', channelId)
  },

  CALL_CREATE: ingestCall,
  CALL_UPDATE: ingestCall,
  CALL_DELETE(change, { channelId }) {
    change.remove('calls', channelId)
    // The people of a call are stored apart from it and would otherwise still appear to be in
    // voice.
    change.remove('voice', channelId)
  },

  NOTIFICATION_CREATE(change, notification) {
    change.set('unreadNotifications', bumpUnreadCounts(change.state.unreadNotifications, notification))
  },
  NOTIFICATIONS_READ: takeUnreadCounts,
  NOTIFICATION_DELETE: takeUnreadCounts,

  NOTIFICATION_SETTINGS_UPDATE(change, { targetId, setting }) {
    if (setting) change.put('notificationSettings', targetId, setting)
    else change.remove('notificationSettings', targetId)
  },
}

/**
 * Creates or updates a role. The id is added to the community once, so a mere update leaves the
 * community record untouched. Roles of unknown communities are dropped, since no list would lead
 * to them.
 */
function putRole(change: StateChange, { communityId, role }: { communityId: Snowflake; role: Role }): void {
  const community = change.state.communities[communityId]
  if (!community) return
  change.put('roles', role.id, role)
  if (community.roleIds.includes(role.id)) return
  change.put('communities', communityId, { ...community, roleIds: [...community.roleIds, role.id] })
}

function putMember(change: StateChange, member: Member): void {
  const { communityId, user } = member
  const { members, communities, me } = change.state
  change.put('members', communityId, { ...members[communityId], [user.id]: member })
  change.put('users', user.id, user)
  const community = communities[communityId]
  // The own membership is stored a second time on the community, and permissions are computed from
  // that copy. Without this step a change of the own roles would not change what the user may do.
  if (community && user.id === me?.id) change.put('communities', communityId, { ...community, member })
}

function countMembers(change: StateChange, communityId: Snowflake, step: number): void {
  const community = change.state.communities[communityId]
  if (!community) return
  // Stops at zero: a removal at 0 gives 0 and not -1.
  change.put('communities', communityId, { ...community, memberCount: Math.max(0, community.memberCount + step) })
}

function putAnyChannel(change: StateChange, channel: Channel | DmChannel | Thread): void {
  if (channel.type === 'THREAD_PUBLIC' || channel.type === 'THREAD_PRIVATE') return
  if (channel.type === 'DM' || channel.type === 'GROUP_DM') putConversation(change, channel as DmChannel)
  else putChannel(change, channel as Channel)
}

function putChannel(change: StateChange, channel: Channel): void {
  // Must be read before the put, because carryChannelIndex looks up the index by the old map and
  // finds the replaced record in it.
  const before = change.state.channels
  change.put('channels', channel.id, channel)
  carryChannelIndex(before, change.state.channels, channel)
}

function putConversation(change: StateChange, conversation: DmChannel): void {
  const { privateChannels, users } = change.state
  const known = privateChannels[conversation.id]
  const ours = known?.lastMessageId
  const theirs = conversation.lastMessageId
  // An event may be older than the last message seen here, so with two ids maxSnowflake decides.
  // If one side has an id, that one is used, and without any the result is null.
  const lastMessageId = ours && theirs ? maxSnowflake(ours, theirs) : (ours ?? theirs ?? null)
  change.put('privateChannels', conversation.id, { ...known, ...conversation, lastMessageId })
  // An event without recipients changes no users, and the merge above then keeps the known
  // recipients.
  for (const user of conversation.recipients ?? []) change.put('users', user.id, { ...users[user.id], ...user })
}

function removeChannel(change: StateChange, { id }: { id: Snowflake }): void {
  const { channels } = change.state
  const gone = channels[id]
  // Channels of a deleted category move out to the top level. buildTree leaves out a channel whose
  // parent it cannot find, so with the old `parentId` they would vanish from the sidebar.
  if (gone?.type === 'CATEGORY') {
    for (const channel of channelsOfCommunity(channels, gone.communityId ?? '')) {
      if (channel.parentId === id) change.put('channels', channel.id, { ...channel, parentId: null })
    }
  }
  // The id may belong to a community channel or to a conversation, so it is removed from both
  // maps.
  change.remove('channels', id)
  change.remove('privateChannels', id)
}

function takeUnreadCounts(change: StateChange, { unread }: { unread: NotificationCounts }): void {
  // Replaces all counts with the delivered ones. If hasCounts turns them down, the present counts
  // stay.
  if (hasCounts(unread)) change.set('unreadNotifications', { ...unread, isByTab: true })
}
