/** A community's channels: creating, arranging, changing, who may use them, and who hides them. */
import { z } from 'zod'
import { LIMITS } from '../../../apps/web/src/core/domain/limits'
import { CHANNEL_OVERWRITE_PERMISSIONS, canGrantPermissions } from '../../../apps/web/src/core/domain/permissions'
import { CHANNEL_TYPES, MESSAGE_CHANNEL_TYPES } from '../../../apps/web/src/core/domain/tables'
import { slugify } from '../../../apps/web/src/core/domain/validators'
import type { Snowflake } from '../../../apps/web/src/core/records'
import { createChannel, hiddenFromEveryone, letIn } from '../founding'
import { body, type Family, id, me, param, text } from '../http'
import { channelChanged } from '../posting'
import { invalid, limitReached, missingPermission, unknown } from '../refusals'
import { allows, requireCommunity, requirePlace } from '../rights'
import type { CommunityState } from '../state'
import { channelView } from '../views'

const channelName = z.string().trim().min(1, 'Kanal adı gerekli.').max(100, 'Kanal adı en fazla 100 karakter olabilir.')
const settings = {
  topic: z.string().max(LIMITS.channelTopicLength).optional(),
  nsfw: z.boolean().optional(),
  rateLimitPerUser: z.int().min(0).max(LIMITS.slowmodeMaxSeconds).optional(),
  bitrate: z.int().min(8000).max(384_000).optional(),
  userLimit: z.int().min(0).max(99).optional(),
}
export const mask = z
  .string('İzinler ondalık sayı olarak gönderilmeli.')
  .regex(/^\d{1,20}$/, 'İzinler ondalık sayı olarak gönderilmeli.')

const creation = z.object({
  name: channelName,
  type: z.enum(CHANNEL_TYPES).default('TEXT'),
  parentId: id.nullish(),
  private: z.boolean().default(false),
  roleIds: z.array(id).max(25).default([]),
  userIds: z.array(id).max(25).default([]),
  syncWithCategory: z.boolean().default(true),
  ...settings,
})

const channelPatch = z.object({
  name: channelName.optional(),
  parentId: id.nullish(),
  position: z.int().min(0).max(10_000).optional(),
  defaultReactionEmoji: z.string().max(64).nullish(),
  availableTags: z
    .array(
      z.object({
        id: text(32, 1).optional(),
        name: text(20, 1),
        emoji: z.string().max(64).nullable().default(null),
        moderated: z.boolean().optional(),
      }),
    )
    .max(LIMITS.forumTags)
    .optional(),
  defaultSortOrder: z.enum(['activity', 'created']).nullish(),
  defaultLayout: z.enum(['list', 'grid']).nullish(),
  forumRequireTag: z.boolean().optional(),
  e2ee: z.boolean().optional(),
  stageTopic: z.string().max(120).nullish(),
  syncWithCategory: z.literal(true).optional(),
  ...settings,
})

const tidyName = (name: string, type: string) =>
  (MESSAGE_CHANNEL_TYPES as readonly string[]).includes(type) ? slugify(name) || 'kanal' : name

export const channels: Family = (app, platform) => {
  const requireRoom = (community: CommunityState, parentId: Snowflake | null) => {
    const all = platform.world.channelsOf(community.id)
    if (all.length >= LIMITS.channelsPerCommunity) throw limitReached(LIMITS.channelsPerCommunity)
    if (!parentId) return
    if (all.find((channel) => channel.id === parentId)?.type !== 'CATEGORY')
      throw invalid('Kategori bulunamadı.', 'parentId')
    const siblings = all.filter((channel) => channel.parentId === parentId)
    if (siblings.length >= LIMITS.channelsPerCategory) throw limitReached(LIMITS.channelsPerCategory)
  }

  app.post('/communities/:id/channels', async (c) => {
    const { id: userId } = me(c).user
    const { community } = requireCommunity(platform.world, param(c, 'id'), userId, 'MANAGE_CHANNELS')
    const given = await body(c, creation)
    const parentId = given.type === 'CATEGORY' ? null : (given.parentId ?? null)
    requireRoom(community, parentId)
    const inherited = given.syncWithCategory && parentId ? platform.world.channels.get(parentId)?.overwrites : undefined
    const overwrites = given.private
      ? [
          hiddenFromEveryone(community.id),
          ...given.roleIds.map((roleId) => letIn(roleId, 'ROLE')),
          ...[...new Set([userId, ...given.userIds])].map((memberId) => letIn(memberId, 'MEMBER')),
        ]
      : structuredClone(inherited ?? [])
    const siblings = platform.world.channelsOf(community.id).filter((channel) => channel.parentId === parentId)
    const position = Math.max(-1, ...siblings.map((channel) => channel.position)) + 1
    const { name, type, topic, rateLimitPerUser, userLimit, nsfw = false } = given
    const plan = { name: tidyName(name, type), type, topic, rateLimitPerUser, userLimit }
    const channel = createChannel(platform.world, community.id, plan, { parentId, position, overwrites })
    Object.assign(channel, { nsfw }, given.bitrate && { bitrate: given.bitrate })
    channelChanged(platform, channel.id, 'CHANNEL_CREATE')
    platform.log(community, userId, 'CHANNEL_CREATE', channel.id, { changes: { name: channel.name } })
    return c.json(channelView(channel))
  })

  app.patch('/communities/:id/channels', async (c) => {
    const { id: userId } = me(c).user
    const { community } = requireCommunity(platform.world, param(c, 'id'), userId, 'MANAGE_CHANNELS')
    const entry = z.object({ id, position: z.int().min(0).max(10_000), parentId: id.nullish() })
    const moves = await body(c, z.array(entry).min(1).max(LIMITS.channelsPerCommunity))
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
      if (move.parentId !== undefined) channel.parentId = move.parentId
    }
    for (const { channel } of moved) channelChanged(platform, channel.id)
    return c.body(null, 204)
  })

  const requireOwnChannel = (channelId: Snowflake, userId: Snowflake, right: 'MANAGE_CHANNELS' | 'MANAGE_ROLES') => {
    const { channel, community, thread } = requirePlace(platform.world, channelId, userId, right)
    if (!channel || !community || thread) throw unknown('CHANNEL')
    return { channel, community }
  }

  app.patch('/channels/:id', async (c) => {
    const { id: userId } = me(c).user
    const { channel, community } = requireOwnChannel(param(c, 'id'), userId, 'MANAGE_CHANNELS')
    const { syncWithCategory, availableTags, name, ...fields } = await body(c, channelPatch)
    platform.changingRights(community, () => {
      Object.assign(channel, fields)
      if (name !== undefined) channel.name = tidyName(name, channel.type)
      if (availableTags) {
        channel.availableTags = availableTags.map((tag) => ({ ...tag, id: tag.id ?? platform.world.newId() }))
      }
      const parent = channel.parentId ? platform.world.channels.get(channel.parentId) : undefined
      if (syncWithCategory && parent) channel.overwrites = structuredClone(parent.overwrites)
    })
    channelChanged(platform, channel.id)
    platform.log(community, userId, 'CHANNEL_UPDATE', channel.id, { changes: fields })
    return c.json(channelView(channel))
  })

  app.delete('/channels/:id', (c) => {
    const { id: userId } = me(c).user
    const { channel, community } = requireOwnChannel(param(c, 'id'), userId, 'MANAGE_CHANNELS')
    platform.toPlace(channel.id, 'CHANNEL_DELETE', { id: channel.id, communityId: community.id })
    platform.world.channels.delete(channel.id)
    platform.world.messages.delete(channel.id)
    for (const other of platform.world.channels.values()) if (other.parentId === channel.id) other.parentId = null
    for (const thread of [...platform.world.threads.values()]) {
      if (thread.parentId === channel.id) platform.world.threads.delete(thread.id)
    }
    if (community.systemChannelId === channel.id) community.systemChannelId = null
    platform.log(community, userId, 'CHANNEL_DELETE', channel.id, { changes: { name: channel.name } })
    return c.body(null, 204)
  })

  app.put('/channels/:id/permissions/:targetId', async (c) => {
    const { id: userId } = me(c).user
    const { channel, community } = requireOwnChannel(param(c, 'id'), userId, 'MANAGE_ROLES')
    const given = await body(
      c,
      z.object({ type: z.enum(['ROLE', 'MEMBER']), allow: mask.default('0'), deny: mask.default('0') }),
    )
    const targetId = param(c, 'targetId')
    if (!(given.type === 'ROLE' ? community.roles : community.members).has(targetId)) throw unknown('ROLE')
    const touched = BigInt(given.allow) | BigInt(given.deny)
    if (touched & ~CHANNEL_OVERWRITE_PERMISSIONS) throw invalid('Bu izin kanal için ayarlanamaz.', 'allow')
    const { rights } = requirePlace(platform.world, channel.id, userId)
    if (!canGrantPermissions(rights, touched, community.ownerId === userId)) throw missingPermission('MANAGE_ROLES')
    platform.changingRights(community, () => {
      const others = channel.overwrites.filter((overwrite) => overwrite.id !== targetId)
      channel.overwrites = [...others, { id: targetId, ...given }]
    })
    channelChanged(platform, channel.id)
    return c.body(null, 204)
  })

  app.delete('/channels/:id/permissions/:targetId', (c) => {
    const { channel, community } = requireOwnChannel(param(c, 'id'), me(c).user.id, 'MANAGE_ROLES')
    platform.changingRights(community, () => {
      channel.overwrites = channel.overwrites.filter((overwrite) => overwrite.id !== param(c, 'targetId'))
    })
    channelChanged(platform, channel.id)
    return c.body(null, 204)
  })

  // ── Hidden channels ─────────────────────────────────────────────────────────────────────────────────────────────

  app.get('/communities/:id/channel-follows', (c) => {
    const account = me(c)
    requireCommunity(platform.world, param(c, 'id'), account.user.id)
    const own = platform.world.channelsOf(param(c, 'id')).map((channel) => channel.id)
    return c.json({ hiddenChannelIds: own.filter((channelId) => account.hiddenChannels.has(channelId)) })
  })

  app.put('/communities/:id/channel-follows/:channelId', async (c) => {
    const account = me(c)
    const { community } = requireCommunity(platform.world, param(c, 'id'), account.user.id)
    const { id: channelId, rights } = requirePlace(platform.world, param(c, 'channelId'), account.user.id)
    if (!allows(rights, 'VIEW_CHANNEL')) throw unknown('CHANNEL')
    const { hidden } = await body(c, z.object({ hidden: z.boolean() }))
    if (hidden) account.hiddenChannels.add(channelId)
    else account.hiddenChannels.delete(channelId)
    platform.toUser(account.user.id, 'CHANNEL_FOLLOW_UPDATE', { communityId: community.id, channelId, hidden })
    return c.body(null, 204)
  })
}
