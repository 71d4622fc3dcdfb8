/*
 * Opens, shows, changes and closes conversations between people, telling those concerned about it
 * through events. A conversation with two members is direct and is reused when opened again; one
 * with more is a group and is made anew each time. Closing a direct conversation only hides it for
 * one person, while leaving a group takes the person out of the member list. Group changes pass
 * one shared check, alter the stored conversation in place, and leave a system message besides the
 * update event. The order matters on departure: the message is posted while the person is still a
 * member.
 */
import { LIMITS } from '@kelva/contract/limits'
import type { Snowflake } from '@kelva/contract/records'
import { GroupPatch, OpenConversationRequest } from '@kelva/contract/socialRequests'
import { body, type Family, me, param } from '../http'
import { postMessage } from '../posting'
import { forbidden, invalid, limitReached, unknown } from '../refusals'
import { requireListedPlace, requirePlace } from '../rights'
import type { Account, ConversationState } from '../state'
import { channelView, conversationView, threadView } from '../views'
import { readyAttachment } from './attachments'

export const conversations: Family = (app, platform) => {
  // The view depends on who is looking, so events must build one for each recipient instead of
  // sharing the one returned to the caller.
  const view = (conversation: ConversationState, viewerId: Snowflake) =>
    conversationView(platform.world, conversation, viewerId)
  const changed = (conversation: ConversationState) =>
    platform.toPlace(conversation.id, 'CHANNEL_UPDATE', (userId: Snowflake) => view(conversation, userId))

  /** Group events are messages of their own kind, told apart by `kind`. */
  const note = (
    conversation: ConversationState,
    actorId: Snowflake,
    kind: string,
    more: Record<string, unknown> = {},
  ) => postMessage(platform, conversation.id, actorId, { type: 'SYSTEM_JOIN', meta: { kind, actorId, ...more } })

  // Being able to reach the place is settled first. A community channel or a thread has no
  // conversation here, so it is refused in the same way as a direct one.
  const requireGroup = (groupId: Snowflake, userId: Snowflake): ConversationState => {
    const { conversation } = requirePlace(platform.world, groupId, userId)
    if (conversation?.type !== 'GROUP_DM') throw invalid('Bu bir grup sohbeti değil.')
    // Only the arena adds people to a team's room, since it keeps adults and teenagers apart.
    if (conversation.arena === 'TEAM') throw forbidden('Takım odası bir grup gibi değiştirilemez.')
    return conversation
  }

  // Expects the opener first in memberIds, since the loop below skips that entry. Two ids make a
  // direct conversation without an owner; three or more make a group owned by the opener.
  const open = (account: Account, memberIds: Snowflake[], name: string | null): ConversationState => {
    const type = memberIds.length > 2 ? 'GROUP_DM' : 'DM'
    const found = platform.world
      .conversationsOf(account.user.id)
      .find((one) => one.type === 'DM' && type === 'DM' && memberIds.every((member) => one.memberIds.includes(member)))
    // Only a direct conversation can be found here, so opening a group with the same people twice
    // gives two groups.
    if (found) return found
    const conversation: ConversationState = {
      id: platform.world.newId(),
      type,
      memberIds,
      name,
      iconUrl: null,
      ownerId: type === 'GROUP_DM' ? account.user.id : null,
      lastMessageId: null,
    }
    platform.world.conversations.set(conversation.id, conversation)
    // The other person of a new direct conversation gets it with its first message.
    for (const memberId of memberIds.slice(1)) {
      // Marking a direct conversation as closed for the other person keeps it hidden from them for
      // now. Group members are told at once, each with their own view; the opener's event is sent
      // by the route.
      if (type === 'DM') platform.world.accounts.get(memberId)?.closedConversations.add(conversation.id)
      else platform.toUser(memberId, 'CHANNEL_CREATE', view(conversation, memberId))
    }
    return conversation
  }

  app.post('/users/@me/channels', async (c) => {
    const account = me(c)
    const given = await body(c, OpenConversationRequest)
    // A single recipientId takes precedence over the list. Duplicates go before the counting, so a
    // list naming the same person twice opens a direct conversation and not a group.
    const recipients = [...new Set(given.recipientId ? [given.recipientId] : (given.recipientIds ?? []))]
    if (!recipients.length || recipients.includes(account.user.id)) throw invalid('Birini seç.', 'recipientId')
    if (recipients.some((userId) => !platform.world.accounts.has(userId))) throw unknown('USER')
    // The opener takes a seat too, hence "or equal": were the limit 10, nine recipients would pass
    // and make ten members, and a tenth would be refused.
    if (recipients.length >= LIMITS.groupDmRecipients) throw limitReached(LIMITS.groupDmRecipients)
    // Friendship is required for groups only; a direct conversation can be opened here with any
    // existing account.
    if (recipients.length > 1 && !recipients.every((userId) => platform.world.friends(account.user.id, userId))) {
      throw forbidden('Gruba yalnızca arkadaşlarını ekleyebilirsin.', 'NOT_FRIENDS')
    }
    const conversation = open(account, [account.user.id, ...recipients], given.name || null)
    // Undoes an earlier closing, so a reused direct conversation shows up again for the opener.
    account.closedConversations.delete(conversation.id)
    const opened = view(conversation, account.user.id)
    platform.toUser(account.user.id, 'CHANNEL_CREATE', opened)
    return c.json(opened)
  })

  // Shared by leaving and being removed. The update goes last, so the views it sends already have
  // the shorter member list and the new owner.
  const leave = (conversation: ConversationState, userId: Snowflake, reason: 'left' | 'removed') => {
    platform.calls.leaveConversation(conversation.id, userId, reason)
    conversation.memberIds = conversation.memberIds.filter((memberId) => memberId !== userId)
    // Newcomers are appended, so ownership passes to whoever comes next in the list: if a leaves
    // [a, b, c], b owns the group. When nobody remains the owner is null.
    if (conversation.ownerId === userId) conversation.ownerId = conversation.memberIds[0] ?? null
    platform.toUser(userId, 'CHANNEL_DELETE', { id: conversation.id, communityId: null })
    changed(conversation)
  }

  app.delete('/users/@me/channels/:id', (c) => {
    const account = me(c)
    const { conversation } = requirePlace(platform.world, param(c, 'id'), account.user.id)
    if (!conversation) throw unknown('CHANNEL')
    if (conversation.type === 'GROUP_DM') {
      // Posted before leaving, while the author still counts as a member of the group.
      note(conversation, account.user.id, 'leave')
      leave(conversation, account.user.id, 'left')
      // This route does not go through requireGroup, so a team's room can be left here, and the
      // arena has to hear of it.
      platform.arena.teams.conversationLeft(conversation.id, account.user.id)
    } else {
      // The member list stays as it was, so the other person's side is untouched and opening the
      // conversation again finds the same one.
      account.closedConversations.add(conversation.id)
      platform.toUser(account.user.id, 'CHANNEL_DELETE', { id: conversation.id, communityId: null })
    }
    return c.body(null, 204)
  })

  app.get('/channels/:id', (c) => {
    const { id: userId } = me(c).user
    const { conversation, thread, channel } = requireListedPlace(platform.world, param(c, 'id'), userId)
    if (conversation) return c.json(view(conversation, userId))
    if (thread) return c.json(threadView(platform.world, thread, userId))
    if (!channel) throw unknown('CHANNEL')
    return c.json(channelView(platform.world, channel, userId))
  })

  app.patch('/channels/:id/group', async (c) => {
    const { id: userId } = me(c).user
    const group = requireGroup(param(c, 'id'), userId)
    const patch = await body(c, GroupPatch)
    // An absent field means no change, while an empty name is stored as null and so clears it.
    if (patch.name !== undefined) {
      group.name = patch.name || null
      note(group, userId, 'name_change', { name: group.name })
    }
    if (patch.iconAttachmentId !== undefined) {
      // A null id skips the attachment lookup and is stored itself, which removes the icon.
      group.iconUrl = patch.iconAttachmentId && readyAttachment(platform, patch.iconAttachmentId, userId).url
      note(group, userId, 'icon_change')
    }
    changed(group)
    return c.json(view(group, userId))
  })

  app.put('/channels/:id/recipients/:userId', (c) => {
    const { id: userId } = me(c).user
    const group = requireGroup(param(c, 'id'), userId)
    const newcomer = param(c, 'userId')
    // Adding somebody who is already in changes nothing, so a repeated request sends no events and
    // leaves no second message.
    if (group.memberIds.includes(newcomer)) return c.json(view(group, userId))
    // The newcomer must be a friend of the member who adds them, not of the whole group. Any
    // member may add people; only removal is kept for the owner.
    if (!platform.world.friends(userId, newcomer))
      throw forbidden('Yalnızca arkadaşlarını ekleyebilirsin.', 'NOT_FRIENDS')
    if (group.memberIds.length >= LIMITS.groupDmRecipients) throw limitReached(LIMITS.groupDmRecipients)
    group.memberIds.push(newcomer)
    // The newcomer is sent the whole conversation first, so the update and the message that follow
    // concern something they already know.
    platform.toUser(newcomer, 'CHANNEL_CREATE', view(group, newcomer))
    changed(group)
    note(group, userId, 'recipient_add', { targetId: newcomer })
    return c.json(view(group, userId))
  })

  app.delete('/channels/:id/recipients/:userId', (c) => {
    const { id: userId } = me(c).user
    const group = requireGroup(param(c, 'id'), userId)
    const target = param(c, 'userId')
    if (group.ownerId !== userId) throw forbidden('Yalnızca grubun sahibi üye çıkarabilir.')
    if (!group.memberIds.includes(target)) throw unknown('USER')
    // Posted before the removal, so the group's message is written while the target is still in
    // the member list.
    note(group, userId, 'recipient_remove', { targetId: target })
    leave(group, target, 'removed')
    return c.body(null, 204)
  })
}
