/** A community's own emoji. */
import { CreateEmojiRequest, EmojiPatch } from '@kelva/contract/integrationRequests'
import { LIMITS } from '@kelva/contract/limits'
import type { Snowflake } from '@kelva/contract/records'
import { body, type Family, me, param } from '../http'
import { conflict, limitReached, Refusal, unknown } from '../refusals'
import { requireCommunity } from '../rights'
import type { CommunityState, EmojiState } from '../state'
import { emojiViews, userView } from '../views'
import { readyAttachment } from './attachments'

/**
 * Manages the emoji kept in a community's own list, for those with the right to do so. Each
 * handler first finds the community through that right. A change then alters the list, sends the
 * whole new list to the community and writes to its log, in that order. Still and animated emoji
 * are counted separately, each against its own limit.
 */
const limits = { static: LIMITS.emojisPerCommunity, animated: LIMITS.emojisPerCommunity }

/** What the bytes are, whatever the file calls itself. */
function pictureType(bytes: Uint8Array): 'gif' | 'still' | null {
  // Latin-1 turns each byte into one character, so the patterns can test raw byte values. Twelve
  // bytes are enough: the WEBP mark ends with the twelfth.
  const start = Buffer.from(bytes.subarray(0, 12)).toString('latin1')
  if (/^GIF8[79]a/.test(start)) return 'gif'
  // The `s` flag lets the dots match any byte of the RIFF size, even one that reads as a line
  // break.
  return /^(\x89PNG\r\n|\xff\xd8\xff|RIFF.{4}WEBP)/s.test(start) ? 'still' : null
}

export const emojis: Family = (app, platform) => {
  const requireRight = (communityId: Snowflake, userId: Snowflake) =>
    requireCommunity(platform.world, communityId, userId, 'MANAGE_EMOJIS').community

  // Uses are counted from reactions alone. Keys ending in `:42` with three and two people give 5,
  // and the colon keeps emoji 42 from also matching 142.
  const view = ({ creatorId, ...emoji }: EmojiState) => {
    const reactions = [...platform.world.messages.values()].flat().flatMap((message) => [...message.reactions])
    const uses = reactions.filter(([name]) => name.endsWith(`:${emoji.id}`)).map(([, userIds]) => userIds.length)
    // `creatorId` was taken out above; an account that is gone leaves `creator` null.
    return {
      ...emoji,
      creator: platform.world.accounts.has(creatorId) ? userView(platform.world, creatorId) : null,
      usageCount: uses.reduce((sum, count) => sum + count, 0),
    }
  }

  // `own` is the emoji being edited, which may keep its name.
  function requireFreeName(community: CommunityState, name: string, own?: EmojiState) {
    if (community.emojis.some((emoji) => emoji !== own && emoji.name === name)) {
      throw conflict('Bu adla bir emoji zaten var.', 'NAME_TAKEN', 'name')
    }
  }

  // One unknown role refuses the whole list, while an empty list passes.
  function requireRoles(community: CommunityState, roleIds: readonly Snowflake[]) {
    if (roleIds.some((roleId) => !community.roles.has(roleId))) throw unknown('ROLE')
  }

  const requireEmoji = (community: CommunityState, emojiId: Snowflake): EmojiState => {
    const emoji = community.emojis.find((one) => one.id === emojiId)
    if (!emoji) throw unknown('EMOJI')
    return emoji
  }

  /** Everybody writes and reacts with them. */
  const changed = (community: CommunityState) =>
    platform.toCommunity(community, 'COMMUNITY_EMOJIS_UPDATE', {
      communityId: community.id,
      emojis: emojiViews(community),
    })

  app.get('/communities/:id/emojis', (c) => {
    const community = requireRight(param(c, 'id'), me(c).user.id)
    return c.json({ emojis: community.emojis.map(view), limits })
  })

  app.post('/communities/:id/emojis', async (c) => {
    const { id: userId } = me(c).user
    const community = requireRight(param(c, 'id'), userId)
    const { name, attachmentId, roleIds } = await body(c, CreateEmojiRequest)
    // Nothing is awaited from here to the push, so no other request can take the name or the last
    // free slot in between.
    requireFreeName(community, name)
    requireRoles(community, roleIds)
    const { url } = readyAttachment(platform, attachmentId, userId)
    // A missing attachment leaves both fields undefined, which ends in the refusal for unsupported
    // types below.
    const { purpose, bytes } = platform.world.attachments.get(attachmentId) ?? {}
    const type = purpose === 'emoji' && bytes ? pictureType(bytes) : null
    if (!url || !type) throw new Refusal(415, 'UNSUPPORTED_TYPE', 'Bu dosya türü burada desteklenmiyor.')
    const animated = type === 'gif'
    const max = limits[animated ? 'animated' : 'static']
    if (community.emojis.filter((emoji) => emoji.animated === animated).length >= max) throw limitReached(max)
    const emoji: EmojiState = {
      id: platform.world.newId(),
      name,
      url,
      animated,
      roleIds,
      creatorId: userId,
      createdAt: platform.world.iso(),
    }
    community.emojis.push(emoji)
    changed(community)
    platform.log(community, userId, 'EMOJI_CREATE', emoji.id, { after: { name } })
    return c.json(view(emoji))
  })

  app.patch('/communities/:id/emojis/:emojiId', async (c) => {
    const { id: userId } = me(c).user
    const community = requireRight(param(c, 'id'), userId)
    const emoji = requireEmoji(community, param(c, 'emojiId'))
    // Fields left out fall back to the current values, so the checks and the assignment always
    // work on a full pair.
    const { name = emoji.name, roleIds = emoji.roleIds } = await body(c, EmojiPatch)
    requireFreeName(community, name, emoji)
    requireRoles(community, roleIds)
    // Taken before the assignment, which changes this same object; later the old name would be
    // lost to the log.
    const before = { name: emoji.name }
    Object.assign(emoji, { name, roleIds })
    changed(community)
    platform.log(community, userId, 'EMOJI_UPDATE', emoji.id, { before, after: { name: emoji.name } })
    return c.json(view(emoji))
  })

  app.delete('/communities/:id/emojis/:emojiId', (c) => {
    const { id: userId } = me(c).user
    const community = requireRight(param(c, 'id'), userId)
    const emoji = requireEmoji(community, param(c, 'emojiId'))
    community.emojis = community.emojis.filter((one) => one !== emoji)
    changed(community)
    platform.log(community, userId, 'EMOJI_DELETE', emoji.id, { before: { name: emoji.name } })
    return c.body(null, 204)
  })
}
