/** How whole communities, calls and the first frame of a session enter the state, and how a tab hands it to another. */
import type { RailLayout } from '@kelva/contract/railLayout'
import type { Community, PrivateCall, ReadyPayload, Snowflake, User, VoiceState } from '@kelva/contract/records'
import { StateChange } from './change'
import { channelsOfCommunity } from './channelIndex'
import type { GatewayState } from './store'
import { NO_UNREAD } from './unreadNotifications'

/** Builds the state of a new gateway session on top of an empty one. */
export function applyReady<State extends GatewayState>(empty: State, payload: ReadyPayload): State {
  // The steps below share one StateChange, and `change.state` shows what earlier steps wrote.
  // ingestCommunity relies on this when it gathers the people of a voice channel.
  const change = new StateChange(empty)
  change.set('ready', true)
  change.set('sessionId', payload.sessionId)
  change.set('me', payload.user)
  change.set('settings', payload.settings)
  // The payload has a single total, so the other counts start from NO_UNREAD.
  change.set('unreadNotifications', { ...NO_UNREAD, all: payload.unreadNotifications })
  change.set('railFolders', payload.settings.communityFolders ?? [])
  // The rail follows the order of the delivered list, not the order in the settings. snapshotOf
  // lists communities in rail order for this reason, so a new tab gets the same rail.
  change.set(
    'communityOrder',
    payload.communities.map((community) => community.id),
  )

  // A later copy of a user replaces an earlier one completely, so the order of the steps below
  // decides which copy stays.
  const knowUser = (user: User) => change.put('users', user.id, user)
  payload.users.forEach(knowUser)
  for (const relationship of payload.relationships) {
    change.put('relationships', relationship.user.id, relationship)
    knowUser(relationship.user)
  }
  for (const conversation of payload.privateChannels) {
    change.put('privateChannels', conversation.id, conversation)
    conversation.recipients.forEach(knowUser)
  }
  for (const presence of payload.presences) change.put('presences', presence.userId, presence)
  for (const readState of payload.readStates) change.put('readStates', readState.channelId, readState)
  for (const setting of payload.notificationSettings) change.put('notificationSettings', setting.targetId, setting)
  for (const community of payload.communities) ingestCommunity(change, community)
  for (const call of payload.calls ?? []) ingestCall(change, call)
  // Last: member records and recipient lists carry shorter copies of the own record.
  knowUser(payload.user)
  return change.state
}

/**
 * Splits a delivered community into the flat maps of the state. The stored record keeps `roleIds`
 * in place of the roles, and channels are found again through their `communityId`. A community
 * that is already known is replaced by the delivered record.
 */
export function ingestCommunity(change: StateChange, delivered: Community): void {
  const { roles, channels, voiceStates, recordings = [], ...community } = delivered
  change.put('communities', community.id, { ...community, roleIds: roles.map((role) => role.id) })
  for (const role of roles) change.put('roles', role.id, role)
  for (const channel of channels) change.put('channels', channel.id, channel)
  for (const recording of recordings) change.put('recordings', recording.channelId, recording)
  for (const state of voiceStates) {
    // Reads `change.state` anew for each person. With a copy taken before the loop, the second
    // person in a channel would push out the first.
    change.put('voice', state.channelId, { ...change.state.voice[state.channelId], [state.userId]: state })
  }
  change.put('users', community.member.user.id, community.member.user)
}

/** Forgets a community and everything that belongs to it. */
export function removeCommunity(change: StateChange, communityId: Snowflake): void {
  // An unknown community leaves the state as it is. For a known one, `roleIds` is what tells which
  // roles belong to it, so it is read before the record goes.
  const { communities, channels, recordings, communityOrder } = change.state
  const community = communities[communityId]
  if (!community) return
  for (const roleId of community.roleIds) change.remove('roles', roleId)
  for (const { id } of channelsOfCommunity(channels, communityId)) {
    change.remove('channels', id)
    // People who leave and join again must not find others in voice who left meanwhile.
    change.remove('voice', id)
    change.remove('typing', id)
  }
  // Recordings are keyed by channel but carry their community, so all of them are looked through.
  for (const recording of Object.values(recordings)) {
    if (recording.communityId === communityId) change.remove('recordings', recording.channelId)
  }
  change.remove('communities', communityId)
  change.remove('members', communityId)
  change.set(
    'communityOrder',
    communityOrder.filter((id) => id !== communityId),
  )
}

/**
 * Replaces everyone listed in the call's channel, so people missing from the new record are gone.
 * ingestCommunity adds to the list instead.
 */
export function ingestCall(change: StateChange, call: PrivateCall): void {
  change.put('calls', call.channelId, call)
  change.put('voice', call.channelId, byUser(call.voiceStates))
}

/** Orders the rail by a layout; communities that the layout lacks keep their order after the others. */
export function mergeRailLayout(change: StateChange, { order, folders }: RailLayout): void {
  const { communityOrder, settings } = change.state
  const place = new Map(order.map((id, index) => [id, index]))
  // Unlisted communities all get the place after the last one, and the stable sort keeps them in
  // their present order. With the layout b, a and the present order a, c, b, d the places are 1,
  // 2, 0, 2, which gives b, a, c, d.
  const placeOf = (id: Snowflake) => place.get(id) ?? order.length
  change.set(
    'communityOrder',
    communityOrder.toSorted((a, b) => placeOf(a) - placeOf(b)),
  )
  change.set('railFolders', folders)
  // The settings keep their own copy of the layout, which has to follow. They are null before the
  // first READY, and then there is nothing to update.
  if (settings) change.set('settings', { ...settings, communityOrder: order, communityFolders: folders })
}

export interface GatewaySnapshot extends ReadyPayload {
  v: 1
  sessionsCount: 1
}

/** The state as a READY payload for a tab that has just opened, or null before the first READY. */
export function snapshotOf(state: GatewayState): GatewaySnapshot | null {
  const { me, settings, sessionId } = state
  // Each of these is required in the payload, so a state that lacks one cannot be handed over.
  if (!state.ready || !me || !settings || !sessionId) return null
  // USER_UPDATE renews `users` only, and READY lets the copies below win over it.
  const current = (user: User) => state.users[user.id] ?? user
  // Holds the voice states of private calls too. The filter by community id leaves those out
  // below, and each call collects its own from `state.voice`.
  const voiceStates = Object.values(state.voice).flatMap((states) => Object.values(states))
  const recordings = Object.values(state.recordings)
  const belongsTo = (id: Snowflake) => (record: { communityId: Snowflake | null }) => record.communityId === id
  return {
    v: 1,
    sessionsCount: 1,
    sessionId,
    user: me,
    settings: { ...settings, communityFolders: state.railFolders },
    users: Object.values(state.users),
    relationships: Object.values(state.relationships).map((entry) => ({ ...entry, user: current(entry.user) })),
    presences: Object.values(state.presences),
    privateChannels: Object.values(state.privateChannels).map((conversation) => ({
      ...conversation,
      recipients: conversation.recipients.map(current),
    })),
    communities: state.communityOrder.flatMap((id) => {
      const community = state.communities[id]
      if (!community) return []
      // The reverse of ingestCommunity: `roleIds` is taken out and the full roles are put back in
      // the same order. An id without a stored role is skipped.
      const { roleIds, ...fields } = community
      return {
        ...fields,
        roles: roleIds.flatMap((roleId) => state.roles[roleId] ?? []),
        channels: [...channelsOfCommunity(state.channels, id)],
        voiceStates: voiceStates.filter(belongsTo(id)),
        recordings: recordings.filter(belongsTo(id)),
      }
    }),
    readStates: Object.values(state.readStates),
    notificationSettings: Object.values(state.notificationSettings),
    unreadNotifications: state.unreadNotifications.all,
    calls: Object.values(state.calls).map((call) => ({
      ...call,
      voiceStates: Object.values(state.voice[call.channelId] ?? {}),
    })),
  }
}

/**
 * Keyed by user, so of two states for one person the later counts.
 */
function byUser(states: readonly VoiceState[]): Record<Snowflake, VoiceState> {
  return Object.fromEntries(states.map((state) => [state.userId, state]))
}
