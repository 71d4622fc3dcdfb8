/** A community's channels: creating, arranging, changing, who may use them, and who hides them. */
import {
  ChannelFollowPatch,
  ChannelPatch,
  ChannelPositionUpdate,
  CreateChannelRequest,
  OverwriteRequest,
} from '@kelva/contract/communityRequests'
import { LIMITS } from '@kelva/contract/limits'
import {
  CHANNEL_OVERWRITE_PERMISSIONS,
  canGrantPermissions,
  outranksRole,
  PERMISSION_FLAGS,
  PERMISSION_NAMES,
  type PermissionName,
  parsePermissions,
  resolveOverwrite,
  sameOverwrites,
} from '@kelva/contract/permissions'
import type { PermissionOverwrite, Snowflake } from '@kelva/contract/records'
import { isMessageChannel } from '@kelva/contract/tables'
import { storedChannelName } from '@kelva/contract/validators'
import { createChannel, hiddenFromEveryone, letIn, overwriteWriting } from '../founding'
import { body, type Family, me, param } from '../http'
import { channelChanged } from '../posting'
import { conflict, hierarchy, invalid, limitReached, missingPermission, unknown } from '../refusals'
import { allows, audienceOf, findListedPlace, hierarchyOf, requireCommunity, requireListedPlace } from '../rights'
import type { ChannelState, CommunityState } from '../state'
import { channelView, userView } from '../views'
import { dropWebhooksOf } from './webhooks'

/** Either lets a person say who may do what in a channel. */
const OVERWRITE_RIGHTS = ['MANAGE_ROLES', 'MANAGE_CHANNELS'] as const

/**
 * storedChannelName can reduce a name to nothing, and then 'kanal' is used instead, so neither
 * creating nor renaming here stores an empty name.
 */
const tidyName = (name: string, type: string) => storedChannelName(type, name) || 'kanal'

/**
 * The handlers share platform.world and change its records in place after the caller's rights are
 * settled. Changes are mostly announced once they are written. Deleting is the exception, since
 * its audience has to be worked out while the channel still exists.
 */
export const channels: Family = (app, platform) => {
  // Refuses when one more channel would pass a limit: with a limit of n, n existing channels are
  // already too many. Categories count towards the community's limit like other channels, and the
  // second limit applies just when a parent is given.
  const requireRoom = (community: CommunityState, parentId: Snowflake | null) => {
    const all = platform.world.channelsOf(community.id)
    if (all.length >= LIMITS.channelsPerCommunity) throw limitReached(LIMITS.channelsPerCommunity)
    if (!parentId) return
    // The parent is searched among this community's own channels, so an unknown id, a category
    // from elsewhere and a channel that is not a category all get the same answer.
    if (all.find((channel) => channel.id === parentId)?.type !== 'CATEGORY')
      throw invalid('Kategori bulunamadı.', 'parentId')
    const siblings = all.filter((channel) => channel.parentId === parentId)
    if (siblings.length >= LIMITS.channelsPerCategory) throw limitReached(LIMITS.channelsPerCategory)
  }

  app.post('/communities/:id/channels', async (c) => {
    const { id: userId } = me(c).user
    const { community, rights } = requireCommunity(platform.world, param(c, 'id'), userId)
    const given = await body(c, CreateChannelRequest)
    // A category has no parent. One sent along with it is dropped without an error.
    const parentId = given.type === 'CATEGORY' ? null : (given.parentId ?? null)
    requireRoom(community, parentId)
    // Lacking the right across the community is not final: it may still be held in the chosen
    // category. Without a category there is nowhere else to look.
    if (!allows(rights, 'MANAGE_CHANNELS')) {
      if (!parentId) throw missingPermission('MANAGE_CHANNELS')
      requireListedPlace(platform.world, parentId, userId, 'MANAGE_CHANNELS')
    }
    // Stays undefined unless both syncing and a parent were asked for. A private channel ignores
    // it.
    const inherited = given.syncWithCategory && parentId ? platform.world.channels.get(parentId)?.overwrites : undefined
    const everyone = parsePermissions(community.roles.get(community.id)?.permissions)
    // The base role is stored under the community's own id. If it lacks CONNECT, those let in to a
    // private channel that is not a message channel need more than sight of it, so letIn is told.
    const joins = !isMessageChannel(given.type) && !allows(everyone, 'CONNECT')
    // Private wins over syncing. The Set keeps the creator from being listed twice: creator A with
    // userIds [A, B] gives A and B. Inherited overwrites are cloned, so the new channel and its
    // category do not share one array.
    const overwrites = given.private
      ? [
          hiddenFromEveryone(community.id),
          ...given.roleIds.map((roleId) => letIn(roleId, 'ROLE', joins)),
          ...[...new Set([userId, ...given.userIds])].map((memberId) => letIn(memberId, 'MEMBER', joins)),
        ]
      : structuredClone(inherited ?? [])
    const siblings = platform.world.channelsOf(community.id).filter((channel) => channel.parentId === parentId)
    // Puts the channel after its last sibling. Siblings at 0, 1 and 4 give 5, so gaps are not
    // refilled, and the -1 makes the first channel in an empty place 0.
    const position = Math.max(-1, ...siblings.map((channel) => channel.position)) + 1
    const { name, type, topic, rateLimitPerUser, userLimit, nsfw = false } = given
    const plan = { name: tidyName(name, type), type, topic, rateLimitPerUser, userLimit }
    // A copy brings its own permissions.
    if (type === 'ANNOUNCEMENT' && given.syncWithCategory) {
      overwriteWriting(overwrites, community.id, 'ROLE', 'deny')
      // The denial above falls on the base role, which the creator has too, so a creator who is
      // not an administrator gets an allowance of their own.
      if (!allows(rights, 'ADMINISTRATOR')) overwriteWriting(overwrites, userId, 'MEMBER', 'allow')
    }
    const channel = createChannel(platform.world, community.id, plan, { parentId, position, overwrites })
    // Object.assign skips a source that is undefined or 0, so without a bitrate the channel keeps
    // what createChannel gave it.
    Object.assign(channel, { nsfw }, given.bitrate && { bitrate: given.bitrate })
    channelChanged(platform, channel.id, 'CHANNEL_CREATE')
    platform.log(community, userId, 'CHANNEL_CREATE', channel.id, {
      after: { name: channel.name, type, parentId, topic },
    })
    return c.json(channelView(platform.world, channel, userId))
  })

  app.patch('/communities/:id/channels', async (c) => {
    const { id: userId } = me(c).user
    const { community } = requireCommunity(platform.world, param(c, 'id'), userId, 'MANAGE_CHANNELS')
    const moves = await body(c, ChannelPositionUpdate)
    // Every move is checked before one is written, so a bad id in the middle of the list leaves
    // the whole arrangement as it was.
    const moved = moves.map((move) => {
      const channel = platform.world.channels.get(move.id)
      if (channel?.communityId !== community.id) throw unknown('CHANNEL')
      if (move.parentId && platform.world.channels.get(move.parentId)?.type !== 'CATEGORY') {
        throw invalid('Kategori bulunamadı.', 'parentId')
      }
      return { channel, move }
    })
    for (const { channel, move } of moved) {
      channel.position = move.position
      // Undefined keeps the present category, while null takes the channel out of it.
      if (move.parentId !== undefined) channel.parentId = move.parentId
    }
    // A separate loop, so that the first announcement already goes out with all the new positions
    // in place.
    for (const { channel } of moved) channelChanged(platform, channel.id)
    return c.body(null, 204)
  })

  // Holding any one of the given rights is enough, and a refusal names the first. Callers must
  // pass at least one, because an empty list matches nothing. Threads are refused as unknown
  // channels even when the caller can see them.
  const requireOwnChannel = (channelId: Snowflake, userId: Snowflake, ...rights: PermissionName[]) => {
    const place = requireListedPlace(platform.world, channelId, userId)
    const { channel, community, thread } = place
    if (!channel || !community || thread) throw unknown('CHANNEL')
    if (!rights.some((right) => allows(place.rights, right))) throw missingPermission(rights[0]!)
    return { channel, community, rights: place.rights }
  }

  /** Changing a category also changes the channels that are in step with it. */
  const setOverwrites = (community: CommunityState, channel: ChannelState, overwrites: PermissionOverwrite[]) => {
    // Taken before the write, because afterwards nothing would show which children agreed with the
    // old overwrites. A child that differs in any way keeps its own. For a channel that is
    // nobody's parent, the list of followers is empty.
    const before = channel.overwrites.map(resolveOverwrite)
    const followers = platform.world
      .channelsOf(community.id)
      .filter((one) => one.parentId === channel.id && sameOverwrites(one.overwrites.map(resolveOverwrite), before))
    const changed = [channel, ...followers]
    platform.changingRights(community, () => {
      // Each channel gets its own clone, so a later edit to one array cannot leak into the others.
      for (const one of changed) one.overwrites = structuredClone(overwrites)
    })
    for (const one of changed) channelChanged(platform, one.id)
  }

  app.patch('/channels/:id', async (c) => {
    const { id: userId } = me(c).user
    // syncWithCategory is an instruction, not a property, so it is split off before the rest is
    // assigned to the channel.
    const { syncWithCategory, ...patch } = await body(c, ChannelPatch)
    // Syncing alone touches just permissions, so either overwrite right will do. With {
    // syncWithCategory: true, name: 'x' } the patch has a key left over and MANAGE_CHANNELS is
    // required.
    const isSyncAlone = syncWithCategory && Object.keys(patch).length === 0
    const needed = isSyncAlone ? OVERWRITE_RIGHTS : (['MANAGE_CHANNELS'] as const)
    const { channel, community } = requireOwnChannel(param(c, 'id'), userId, ...needed)
    const { availableTags, name, ...fields } = patch
    // Encryption cannot be switched on while a recording runs in the channel; the recording has to
    // be stopped first.
    if (patch.e2ee && platform.recordings.liveIn(channel.id)) throw conflict('Önce kaydı durdur.', 'recording_active')
    // A shallow copy is enough for the log, because the code below replaces fields and does not
    // alter their old values in place.
    const before = { ...channel }
    platform.changingRights(community, () => {
      Object.assign(channel, fields)
      if (name !== undefined) channel.name = tidyName(name, channel.type)
      if (availableTags) {
        // The given list replaces the old one, so a tag left out is gone. A tag sent with its id
        // keeps it, and one without gets a new id.
        channel.availableTags = availableTags.map(({ id = platform.world.newId(), emoji = null, ...tag }) => ({
          ...tag,
          id,
          emoji,
        }))
      }
      // Read after the fields are assigned, so a parent set by the same patch would be the one
      // copied from. Without a parent, syncing does nothing.
      const parent = channel.parentId ? platform.world.channels.get(channel.parentId) : undefined
      if (syncWithCategory && parent) channel.overwrites = structuredClone(parent.overwrites)
    })
    channelChanged(platform, channel.id)
    const after = { ...fields, name: channel.name }
    platform.log(community, userId, 'CHANNEL_UPDATE', channel.id, { before, after })
    return c.json(channelView(platform.world, channel, userId))
  })

  app.delete('/channels/:id', (c) => {
    const { id: userId } = me(c).user
    const { channel, community } = requireOwnChannel(param(c, 'id'), userId, 'MANAGE_CHANNELS')
    platform.recordings.stopIn(channel.id, 'channel')
    platform.voice.endRoom(channel.id, 'channel_deleted')
    // The audience is found by looking the channel up, so this must come before the channel is
    // removed from the world.
    const audience = audienceOf(platform.world, channel.id, findListedPlace)
    platform.gateway.send(audience, 'CHANNEL_DELETE', { id: channel.id, communityId: community.id })
    platform.world.channels.delete(channel.id)
    dropWebhooksOf(platform, channel.id)
    platform.events.channelDeleted(channel.id)
    platform.world.messages.delete(channel.id)
    // Channels of a deleted category survive at the top level, whereas threads go with their
    // channel.
    for (const other of platform.world.channels.values()) if (other.parentId === channel.id) other.parentId = null
    for (const thread of [...platform.world.threads.values()]) {
      if (thread.parentId === channel.id) platform.world.threads.delete(thread.id)
    }
    // One channel can hold several of these tasks. All are cleared first and the community is
    // announced once.
    const tasks = (['systemChannelId', 'rulesChannelId', 'afkChannelId'] as const).filter(
      (task) => community[task] === channel.id,
    )
    for (const task of tasks) community[task] = null
    if (tasks.length > 0) platform.communityChanged(community)
    platform.log(community, userId, 'CHANNEL_DELETE', channel.id, { before: { name: channel.name } })
    return c.body(null, 204)
  })

  /** Whom an exception is for, as the log names them. */
  const targetName = (community: CommunityState, targetId: Snowflake) =>
    community.roles.get(targetId)?.name ?? userView(platform.world, targetId).displayName

  /** Replaces or removes the overwrite of a target. The actor must hold the permissions that change. */
  const changeOverwrite = (
    channelId: Snowflake,
    userId: Snowflake,
    targetId: Snowflake,
    next: Omit<PermissionOverwrite, 'id'> | null,
  ) => {
    const { channel, community, rights } = requireOwnChannel(channelId, userId, ...OVERWRITE_RIGHTS)
    const before = channel.overwrites.find((overwrite) => overwrite.id === targetId)
    // Removing an overwrite that is not there is a quiet success: nothing is announced or logged.
    if (!before && !next) return channel
    const role = community.roles.get(targetId)
    // Checked just when setting, so the overwrite of someone who has left can still be removed.
    if (next && !(next.type === 'ROLE' ? role : community.members.has(targetId))) throw unknown('ROLE')
    const isFree = allows(rights, 'ADMINISTRATOR')
    // Rank matters for roles alone; an overwrite for a single member is not compared by rank.
    if (role && !isFree && !outranksRole(hierarchyOf(community), community.members.get(userId)!, role))
      throw hierarchy()
    // XOR leaves the bits that differ. From allow 0110 to 0011 it gives 0101. A permission moved
    // from allow to deny differs in both fields and is merged by the OR below.
    const bits = (key: 'allow' | 'deny') => BigInt(before?.[key] ?? 0) ^ BigInt(next?.[key] ?? 0)
    const changed = bits('allow') | bits('deny')
    if (next && changed & ~CHANNEL_OVERWRITE_PERMISSIONS) throw invalid('Bu izin kanal için ayarlanamaz.', 'allow')
    // The actor needs the bits that change, not the whole overwrite, so permissions they lack may
    // stay as they were.
    if (!canGrantPermissions(rights, changed, isFree)) {
      throw missingPermission(PERMISSION_NAMES.find((name) => PERMISSION_FLAGS[name] & changed & ~rights)!)
    }
    // Compared by identity, so with no earlier overwrite nothing is filtered out. The new one goes
    // to the end.
    const others = channel.overwrites.filter((overwrite) => overwrite !== before)
    setOverwrites(community, channel, next ? [...others, { id: targetId, ...next }] : others)
    const told = ({ allow, deny }: Omit<PermissionOverwrite, 'id'>) => ({
      target: targetName(community, targetId),
      allow,
      deny,
    })
    // No next means a removal, next without before a creation, and both an update. The early
    // return has ruled out neither, which is why before can be relied on in a removal.
    platform.log(
      community,
      userId,
      !next ? 'OVERWRITE_DELETE' : before ? 'OVERWRITE_UPDATE' : 'OVERWRITE_CREATE',
      channel.id,
      {
        before: next ? before : told(before!),
        after: next ? told(next) : undefined,
      },
    )
    return channel
  }

  app.put('/channels/:id/permissions/:targetId', async (c) => {
    const given = await body(c, OverwriteRequest)
    const { id: userId } = me(c).user
    const channel = changeOverwrite(param(c, 'id'), userId, param(c, 'targetId'), given)
    return c.json(channelView(platform.world, channel, userId))
  })

  app.delete('/channels/:id/permissions/:targetId', (c) => {
    changeOverwrite(param(c, 'id'), me(c).user.id, param(c, 'targetId'), null)
    return c.body(null, 204)
  })

  // ── Hidden channels ─────────────────────────────────────────────────────────────────────────────────────────────

  app.get('/communities/:id/channel-follows', (c) => {
    const account = me(c)
    requireCommunity(platform.world, param(c, 'id'), account.user.id)
    // An account keeps one set of hidden channels for all its communities, so the answer is
    // narrowed to this community's channels.
    const own = platform.world.channelsOf(param(c, 'id')).map((channel) => channel.id)
    return c.json({ hiddenChannelIds: own.filter((channelId) => account.hiddenChannels.has(channelId)) })
  })

  app.put('/communities/:id/channel-follows/:channelId', async (c) => {
    const account = me(c)
    const { community } = requireCommunity(platform.world, param(c, 'id'), account.user.id)
    const { id: channelId, rights } = requireListedPlace(platform.world, param(c, 'channelId'), account.user.id)
    // A place can be listed for someone who may not view it. It is then answered as unknown.
    if (!allows(rights, 'VIEW_CHANNEL')) throw unknown('CHANNEL')
    const { hidden } = await body(c, ChannelFollowPatch)
    if (hidden) account.hiddenChannels.add(channelId)
    else account.hiddenChannels.delete(channelId)
    // Goes to this user alone, since hiding is personal, and is sent even when the set already
    // held that state.
    platform.toUser(account.user.id, 'CHANNEL_FOLLOW_UPDATE', { communityId: community.id, channelId, hidden })
    return c.body(null, 204)
  })
}
