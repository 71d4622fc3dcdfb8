/** Messages and everything done to them: editing, reading, reactions, pins, polls, publishing. */

import { HOUR_MS } from '@kelva/contract/durations'
import { LIMITS } from '@kelva/contract/limits'
import type { Snowflake } from '@kelva/contract/records'
import { compareIdStrings } from '@kelva/contract/snowflake'
import { z } from 'zod'
import { addWebhook } from '../founding'
import { body, type Family, id, me, oneOf, pageLimit, param, query, text } from '../http'
import { requireTrust } from '../membership'
import { enforceRules } from '../moderation/automod'
import { deleteMessage } from '../moderation/moderation'
import type { Platform } from '../platform'
import { markRead, messageChanged, type Post, postMessage, readMentions } from '../posting'
import { conflict, forbidden, invalid, limitReached, missingPermission, Refusal, unknown } from '../refusals'
import { allows, mayQuote, type Place, requirePlace } from '../rights'
import type { Account, MessageState, PollState } from '../state'
import { messageRefusal, messageView, pollCounts, pollEnded } from '../views'
import { webhooksChanged } from './webhooks'

/**
 * Both constants are single bits inside a message's flags number, so they are tested with & and
 * set with |. For example, a message with both bits holds 4 | 2 = 6.
 */
const FLAG_CROSSPOSTED = 4
const FLAG_EPHEMERAL = 2

/**
 * A poll needs at least two options and a whole number of hours from 1 to 768 (24 * 32). The
 * closing time itself is worked out later, in toPost.
 */
const pollDraft = z.object({
  question: text(LIMITS.pollQuestionLength, 1),
  options: z
    .array(z.object({ text: text(LIMITS.pollOptionLength, 1), emoji: z.string().max(64).nullable().default(null) }))
    .min(2, 'Bir ankette en az iki seçenek olmalı.')
    .max(LIMITS.pollOptions),
  allowMultiselect: z.boolean().default(false),
  durationHours: z
    .number()
    .int()
    .min(1)
    .max(24 * 32),
})

/**
 * An empty content passes here, because a message may consist of attachments or a poll alone;
 * requireWriting refuses one that has none of the three. The mediaTsMs ceiling of 43,200,000 ms is
 * 12 hours.
 */
export const messageDraft = z.object({
  content: z
    .string()
    .max(LIMITS.messageLength, `Mesaj en fazla ${LIMITS.messageLength} karakter olabilir.`)
    .default(''),
  nonce: z.string().max(64).optional(),
  replyTo: id.nullish(),
  replyPing: z.boolean().default(true),
  attachmentIds: z.array(id).max(LIMITS.attachmentsPerMessage).default([]),
  flags: z.number().int().min(0).max(31).default(0),
  poll: pollDraft.nullish(),
  voiceNote: z.boolean().default(false),
  mediaTsMs: z.number().int().min(0).max(43_200_000).optional(),
})
/**
 * This is the type after parsing, so fields with a default, such as content and attachmentIds, are
 * always present and need no null checks later.
 */
export type MessageBody = z.infer<typeof messageDraft>

/** Refuses what this person may not write here, with the reason that matters most first. */
export function requireWriting(
  platform: Platform,
  place: Place,
  account: Account,
  draft: MessageBody,
  opensPost = false,
) {
  const { world } = platform
  const userId = account.user.id
  const { community, thread, conversation, rights } = place
  if (!draft.content.trim() && !draft.attachmentIds.length && !draft.poll)
    throw invalid('Boş mesaj gönderilemez.', 'content')

  if (conversation) {
    // other is false outside a DM and undefined when the DM has no second member. Both lead to a
    // null refusal, so messageRefusal is asked only when there is one person at the other end.
    const other = conversation.type === 'DM' && conversation.memberIds.find((memberId) => memberId !== userId)
    const refusal = other ? messageRefusal(world, userId, other) : null
    if (refusal === 'blocked') throw new Refusal(403, 'BLOCKED', 'Engellediğin birine mesaj gönderemezsin.')
    if (refusal) throw forbidden('Bu kişiye şu an mesaj gönderemiyorsun.')
  }
  // A thread passes even when its channel is a FORUM, and a caller that sets opensPost skips this
  // test, which lets a forum post be started where plain messages are refused.
  if (!thread && !opensPost && ['CATEGORY', 'FORUM'].includes(place.channel?.type ?? ''))
    throw invalid('Bu kanala mesaj yazılamaz.')
  const member = community?.members.get(userId)
  // A timeout ends by itself once its time has passed, so nothing has to clear the field. Outside
  // a community member is undefined and neither this check nor the next one applies.
  if (member?.timeoutUntil && Date.parse(member.timeoutUntil) > platform.now()) {
    throw new Refusal(403, 'TIMED_OUT', 'Bu toplulukta bir süre yazamazsın.', {
      details: { until: member.timeoutUntil },
    })
  }
  if (member?.pending)
    throw forbidden('Mesaj gönderebilmek için topluluk kurallarını kabul etmelisin.', 'RULES_PENDING')
  if (community) {
    requireTrust(platform, community, account, 'Bu toplulukta yazmak için önce e-posta adresini doğrulaman gerekiyor.')
  }
  // Threads have a separate writing right: holding only SEND_MESSAGES is not enough inside one. A
  // locked thread needs MANAGE_THREADS on top of it.
  const needed = thread ? 'SEND_MESSAGES_IN_THREADS' : 'SEND_MESSAGES'
  if (!allows(rights, needed)) throw missingPermission(needed)
  if (thread?.locked && !allows(rights, 'MANAGE_THREADS')) throw missingPermission('MANAGE_THREADS')
  // A voice note carries its recording as an attachment but is judged by SEND_VOICE_MESSAGES
  // below, so someone without ATTACH_FILES can still send one.
  if (draft.attachmentIds.length && !draft.voiceNote && !allows(rights, 'ATTACH_FILES')) {
    throw missingPermission('ATTACH_FILES')
  }
  if (draft.voiceNote && !allows(rights, 'SEND_VOICE_MESSAGES')) throw missingPermission('SEND_VOICE_MESSAGES')
  if (draft.poll && !allows(rights, 'CREATE_POLLS')) throw missingPermission('CREATE_POLLS')
  for (const attachmentId of draft.attachmentIds) {
    const attachment = world.attachments.get(attachmentId)
    // A file that doesn't exist, belongs to someone else or already sits on a message gets the
    // same answer, so the reply doesn't reveal which case it was.
    if (attachment?.ownerId !== userId || attachment.messageId) throw unknown('ATTACHMENT')
    if (attachment.status !== 'READY') throw invalid('Dosya henüz hazır değil.', 'attachmentIds')
  }
  // Slow mode is tested last, so a person is told to wait only when nothing else stands in the way
  // of the message.
  requirePatience(platform, place, userId)
}

function requirePatience(platform: Platform, place: Place, userId: Snowflake) {
  // The ?? falls through only on null or undefined, so a thread set to 0 stays at 0 and does not
  // take over the channel's delay.
  const own = place.thread?.rateLimitPerUser ?? place.channel?.rateLimitPerUser ?? 0
  // The longer of the two delays wins: with 5 s set on the channel and 30 s from cinema, the wait
  // is 30 s.
  const seconds = Math.max(own, platform.cinema.slowModeOf(place.id))
  const exempt = ['BYPASS_SLOWMODE', 'MANAGE_MESSAGES', 'MANAGE_CHANNELS'] as const
  // Any one of these rights lifts slow mode; in a thread MANAGE_THREADS does so too.
  if (!seconds || exempt.some((name) => allows(place.rights, name))) return
  if (place.thread && allows(place.rights, 'MANAGE_THREADS')) return
  // The wait is measured from the author's newest message still in the list, and someone with no
  // message here waits 0. With a 10 s delay and a last message 4 s ago, wait is 10 - 4 = 6.
  const last = platform.world.messagesOf(place.id).findLast((message) => message.authorId === userId)
  const wait = last ? (Date.parse(last.createdAt) + seconds * 1000 - platform.now()) / 1000 : 0
  if (wait > 0) {
    // The text rounds up so that nobody is told to retry too early, while retryAfter keeps the
    // exact value: 2.3 s left reads as 3 in the text and 2.3 in the field.
    throw new Refusal(429, 'SLOWMODE', `Yavaş mod açık — ${Math.ceil(wait)} sn sonra tekrar dene.`, {
      retryAfter: wait,
    })
  }
}

/** Everything in a message that others would read. */
export const allTextOf = ({ content, poll }: MessageBody): string =>
  [content, poll?.question, ...(poll?.options ?? []).map((option) => option.text)].filter(Boolean).join('\n')

/**
 * Turns a parsed draft into what postMessage takes. It checks nothing itself, so requireWriting
 * and enforceRules have to run on the draft first. Option ids start at 1 (the first option gets
 * index 0 + 1), and votes refer to these ids.
 */
export function toPost(platform: Platform, draft: MessageBody): Post {
  const poll: PollState | null = draft.poll
    ? {
        question: draft.poll.question,
        options: draft.poll.options.map((option, index) => ({ id: index + 1, ...option })),
        votes: new Map(),
        allowMultiselect: draft.poll.allowMultiselect,
        expiresAt: platform.world.iso(platform.now() + draft.poll.durationHours * HOUR_MS),
        ended: false,
      }
    : null
  const { content, nonce, replyTo, replyPing, attachmentIds, flags, mediaTsMs } = draft
  const type = draft.voiceNote ? 'VOICE_NOTE' : undefined
  // The sender cannot make a message ephemeral: the mask clears that bit and leaves the others, so
  // flags 3 become 3 & ~2 = 1.
  return { content, nonce, replyTo, replyPing, attachmentIds, flags: flags & ~FLAG_EPHEMERAL, mediaTsMs, poll, type }
}

export const messages: Family = (app, platform) => {
  // Looks only in the given place. A message id from another channel is therefore unknown here,
  // and the rights checked for this place cannot be applied to a message elsewhere.
  const requireMessage = (place: Place, messageId: Snowflake): MessageState => {
    const message = platform.world.messagesOf(place.id).find((candidate) => candidate.id === messageId)
    if (!message) throw unknown('MESSAGE')
    return message
  }
  const view = (message: MessageState, account: Account) => messageView(platform.world, message, account.user.id)

  app.get('/channels/:id/messages', (c) => {
    const account = me(c)
    const place = requirePlace(platform.world, param(c, 'id'), account.user.id)
    const { before, after, around, limit } = query(
      c,
      z.object({ before: id.optional(), after: id.optional(), around: id.optional(), limit: pageLimit() }),
    )
    // Without READ_MESSAGE_HISTORY the answer is an empty page, not a refusal.
    const all = allows(place.rights, 'READ_MESSAGE_HISTORY') ? platform.world.messagesOf(place.id) : []
    // Ids are compared by order and not looked up, so paging still works when the message used as
    // a marker has been deleted.
    const older = (than: Snowflake) => all.filter((message) => compareIdStrings(message.id, than) < 0)
    const newer = (than: Snowflake) => all.filter((message) => compareIdStrings(message.id, than) > 0)
    // With no marker the page is the newest messages. If several markers are sent, before wins
    // over after, and after over around.
    let page = all.slice(-limit)
    // Each direction keeps the messages nearest the marker: the end of the older list, or the
    // start of the newer one.
    if (before) page = older(before).slice(-limit)
    else if (after) page = newer(after).slice(0, limit)
    else if (around) {
      // The marked message counts in the older half. With a limit of 5, half is 3, giving up to 3
      // messages at or before the marker and 2 after it. A short side is not filled up from the
      // other.
      const half = Math.ceil(limit / 2)
      const upTo = all.filter((message) => compareIdStrings(message.id, around) <= 0)
      page = [...upTo.slice(-half), ...newer(around).slice(0, limit - half)]
    }
    // The list is held oldest first, but every kind of page goes out newest first.
    return c.json(page.toReversed().map((message) => view(message, account)))
  })

  app.post('/channels/:id/messages', async (c) => {
    const account = me(c)
    const draft = await body(c, messageDraft)
    // The place is resolved after the body has been awaited. Nothing is awaited from here to the
    // post, so the rights used are those in force when the message is made.
    const place = requirePlace(platform.world, param(c, 'id'), account.user.id)
    // A repeated request means that the answer was lost, so it gets the message that the first one made.
    const known = platform.world
      .messagesOf(place.id)
      .findLast((message) => draft.nonce && message.nonce === draft.nonce && message.authorId === account.user.id)
    // This has to come before requireWriting: the message made by the first request may have
    // started slow mode and taken the attachments, and the repeat would then be refused instead of
    // answered.
    if (known) return c.json(view(known, account))
    requireWriting(platform, place, account, draft)
    // A reply can only point to a message in the same place.
    if (draft.replyTo) requireMessage(place, draft.replyTo)
    enforceRules(platform, place, account.user.id, allTextOf(draft))
    return c.json(view(postMessage(platform, place.id, account.user.id, toPost(platform, draft)), account))
  })

  app.patch('/channels/:id/messages/:mid', async (c) => {
    const account = me(c)
    const place = requirePlace(platform.world, param(c, 'id'), account.user.id)
    const message = requireMessage(place, param(c, 'mid'))
    const { content, flags } = await body(
      c,
      z.object({
        content: z.string().max(LIMITS.messageLength).optional(),
        flags: z.number().int().min(0).max(31).optional(),
      }),
    )
    // Someone other than the author gets through only with MANAGE_MESSAGES and a request without
    // content, so moderators can change flags but never another person's words.
    if (message.authorId !== account.user.id && !(content === undefined && allows(place.rights, 'MANAGE_MESSAGES'))) {
      throw forbidden('Yalnızca kendi mesajlarını düzenleyebilirsin.')
    }
    if (content !== undefined) {
      // Text may be emptied only while an attachment or a poll still gives the message something
      // to show.
      if (!content.trim() && !message.attachmentIds.length && !message.poll)
        throw invalid('Boş mesaj gönderilemez.', 'content')
      // Text that has not changed is not held against the rules again, so saving an old message as
      // it was cannot fail on a rule added since.
      if (content !== message.content) enforceRules(platform, place, account.user.id, content, true)
      // Mentions are read again from the new text, otherwise the stored ones would still describe
      // the old wording.
      const { mentions, mentionRoles, mentionEveryone } = readMentions(
        content,
        allows(place.rights, 'MENTION_EVERYONE'),
      )
      const editedAt = platform.world.iso()
      Object.assign(message, { content, editedAt, mentions, mentionRoles, mentionEveryone })
    }
    if (flags !== undefined) message.flags = flags
    // Called after the fields are set. The same names are passed whichever of them changed, even
    // for an edit of flags alone.
    messageChanged(platform, message, 'content', 'editedAt', 'mentions', 'mentionRoles', 'mentionEveryone', 'flags')
    return c.json(view(message, account))
  })

  app.delete('/channels/:id/messages/:mid', (c) => {
    const account = me(c)
    const place = requirePlace(platform.world, param(c, 'id'), account.user.id)
    const message = requireMessage(place, param(c, 'mid'))
    const own = message.authorId === account.user.id
    if (!own && !allows(place.rights, 'MANAGE_MESSAGES')) throw missingPermission('MANAGE_MESSAGES')
    deleteMessage(platform, place.community, account.user.id, message)
    return c.body(null, 204)
  })

  // ── Reading ─────────────────────────────────────────────────────────────────────────────────────────────────────

  const acknowledge = (account: Account, place: Place, upTo: Snowflake) => {
    const { world } = platform
    const { id: userId } = account.user
    const mentionCount = world
      .messagesOf(place.id)
      .filter((message) => compareIdStrings(message.id, upTo) > 0 && message.notified.includes(userId)).length
    // mentionCount comes after the spread so that the fresh count replaces any that markRead
    // returns.
    const state = { ...markRead(world, userId, place.id, upTo), mentionCount }
    account.readStates.set(place.id, state)
    platform.toUser(userId, 'MESSAGE_ACK', state)
    // Others learn of the new position only in a conversation, and only if the reader's own
    // setting allows it.
    if (place.conversation && account.settings.privacy.readReceipts) {
      const others = place.conversation.memberIds.filter((memberId) => memberId !== userId)
      const receipt = { channelId: place.id, userId, lastReadMessageId: upTo }
      platform.gateway.send(others, 'CHANNEL_READ_RECEIPT', receipt)
    }
  }

  app.post('/channels/:id/messages/:mid/ack', (c) => {
    const account = me(c)
    const place = requirePlace(platform.world, param(c, 'id'), account.user.id)
    // The id is passed on without being looked up in the place, unlike in the unread route, which
    // needs the message's position in the list.
    acknowledge(account, place, param(c, 'mid'))
    return c.body(null, 204)
  })

  app.post('/channels/:id/messages/:mid/unread', (c) => {
    const account = me(c)
    const place = requirePlace(platform.world, param(c, 'id'), account.user.id)
    const message = requireMessage(place, param(c, 'mid'))
    const list = platform.world.messagesOf(place.id)
    // For the first message the index is -1, which yields undefined and leads to the fallback in
    // the next line.
    const previous = list[list.indexOf(message) - 1]
    // Reading up to the message before makes this one unread again: in 10, 20, 30, marking 20 sets
    // the position to 10. Marking 10 has no predecessor and gives 9. BigInt is used because ids of
    // this size can exceed what a number holds exactly.
    acknowledge(account, place, previous?.id ?? String(BigInt(message.id) - 1n))
    return c.body(null, 204)
  })

  app.get('/channels/:id/read-receipts', (c) => {
    const account = me(c)
    const place = requirePlace(platform.world, param(c, 'id'), account.user.id)
    const receipts = (place.conversation?.memberIds ?? []).flatMap((userId) => {
      const other = platform.world.accounts.get(userId)
      const lastReadMessageId = other?.readStates.get(place.id)?.lastReadMessageId
      // Leaves out the caller, people who have receipts switched off and those with no read
      // position here yet.
      return userId !== account.user.id && other?.settings.privacy.readReceipts && lastReadMessageId
        ? [{ userId, lastReadMessageId }]
        : []
    })
    // Receipts are mutual: a caller who has switched them off sees nobody else's either. Outside a
    // conversation the answer is a normal one with enabled false and an empty list.
    const enabled = Boolean(place.conversation) && account.settings.privacy.readReceipts
    return c.json({ channelId: place.id, enabled, receipts: enabled ? receipts : [] })
  })

  // ── Reactions ───────────────────────────────────────────────────────────────────────────────────────────────────

  app.on(['PUT', 'DELETE'], '/channels/:id/messages/:mid/reactions/:emoji/@me', (c) => {
    const userId = me(c).user.id
    const place = requirePlace(platform.world, param(c, 'id'), userId)
    const message = requireMessage(place, param(c, 'mid'))
    const emoji = param(c, 'emoji')
    const users = message.reactions.get(emoji) ?? []
    const adds = c.req.method === 'PUT'
    // Adding a reaction that is there, or removing one that is not, ends here with success, so a
    // repeated request sends no second event.
    if (adds === users.includes(userId)) return c.body(null, 204)
    // The right and the limit matter only for the first use of an emoji on a message; anyone who
    // can reach the place may join a reaction that already exists.
    if (adds && !users.length) {
      if (!allows(place.rights, 'ADD_REACTIONS')) throw missingPermission('ADD_REACTIONS')
      if (message.reactions.size >= LIMITS.reactionKindsPerMessage) throw limitReached(LIMITS.reactionKindsPerMessage)
    }
    const left = adds ? [...users, userId] : users.filter((other) => other !== userId)
    // An emoji nobody uses any more is removed from the map, because the limit above counts
    // reactions.size and an empty entry would take up a kind.
    if (left.length) message.reactions.set(emoji, left)
    else message.reactions.delete(emoji)
    const data = { channelId: place.id, messageId: message.id, userId, emoji }
    platform.toPlace(place.id, adds ? 'MESSAGE_REACTION_ADD' : 'MESSAGE_REACTION_REMOVE', data)
    if (adds) platform.economy.earning.reacted(message, place.community?.id ?? null)
    return c.body(null, 204)
  })

  // ── Pins ────────────────────────────────────────────────────────────────────────────────────────────────────────

  app.get('/channels/:id/pins', (c) => {
    const account = me(c)
    const place = requirePlace(platform.world, param(c, 'id'), account.user.id)
    const pinned = platform.world.messagesOf(place.id).filter((message) => message.pinned)
    // The order follows the messages, newest first, not the time at which they were pinned.
    return c.json(pinned.toReversed().map((message) => view(message, account)))
  })

  app.on(['PUT', 'DELETE'], '/channels/:id/pins/:mid', (c) => {
    const userId = me(c).user.id
    const place = requirePlace(platform.world, param(c, 'id'), userId)
    // In a conversation every participant may pin; elsewhere it takes MANAGE_MESSAGES.
    if (!place.conversation && !allows(place.rights, 'MANAGE_MESSAGES')) throw missingPermission('MANAGE_MESSAGES')
    const message = requireMessage(place, param(c, 'mid'))
    const pins = c.req.method === 'PUT'
    // Stops a repeated request before it can write a second log entry or post another pin notice.
    if (message.pinned === pins) return c.body(null, 204)
    // Counted before the change, so the message itself is not included and the last free slot can
    // still be used. Unpinning ignores the limit.
    const count = platform.world.messagesOf(place.id).filter((other) => other.pinned).length
    if (pins && count >= LIMITS.pinsPerChannel) throw limitReached(LIMITS.pinsPerChannel)
    message.pinned = pins
    messageChanged(platform, message, 'pinned')
    platform.toPlace(place.id, 'CHANNEL_PINS_UPDATE', { channelId: place.id })
    if (place.community) platform.log(place.community, userId, pins ? 'MESSAGE_PIN' : 'MESSAGE_UNPIN', place.id)
    // Only pinning leaves a notice in the channel. It points to the pinned message as a reply,
    // with the ping off, and goes straight to postMessage, so slow mode and writing rights do not
    // apply to it.
    if (pins) postMessage(platform, place.id, userId, { type: 'SYSTEM_PIN', replyTo: message.id, replyPing: false })
    return c.body(null, 204)
  })

  // ── Polls ───────────────────────────────────────────────────────────────────────────────────────────────────────

  app.on(['PUT', 'DELETE'], '/channels/:id/polls/:mid/answers', async (c) => {
    const userId = me(c).user.id
    const place = requirePlace(platform.world, param(c, 'id'), userId)
    const message = requireMessage(place, param(c, 'mid'))
    const { poll } = message
    if (!poll) throw unknown('MESSAGE')
    if (pollEnded(platform.world, poll)) throw conflict('Anket sona erdi.', 'POLL_ENDED')
    const votes = c.req.method === 'PUT'
    // A vote is checked against this poll's own option ids. The maximum counts entries before
    // repeats are dropped, so [2, 2] is refused in a single-choice poll. DELETE reads no body and
    // uses an empty list.
    const { optionIds } = votes
      ? await body(
          c,
          z.object({
            optionIds: z
              .array(
                oneOf(
                  poll.options.map((option) => option.id),
                  'Geçersiz seçenek.',
                ),
              )
              .min(1)
              .max(poll.allowMultiselect ? poll.options.length : 1, 'Bu ankette yalnızca bir seçenek seçebilirsin.'),
          }),
        )
      : { optionIds: [] }
    // A new vote replaces the person's earlier one as a whole, it does not add to it. Repeats are
    // dropped so that an option counts once per person: [2, 2, 3] is stored as [2, 3].
    if (votes) poll.votes.set(userId, [...new Set(optionIds)])
    else poll.votes.delete(userId)
    // pollCounts runs after the vote is stored or removed, so the event and the answer carry the
    // new totals.
    const event = { channelId: place.id, messageId: message.id, userId, optionIds, poll: pollCounts(poll) }
    platform.toPlace(place.id, votes ? 'MESSAGE_POLL_VOTE_ADD' : 'MESSAGE_POLL_VOTE_REMOVE', event)
    return c.json(event)
  })

  app.post('/channels/:id/polls/:mid/expire', (c) => {
    const account = me(c)
    const place = requirePlace(platform.world, param(c, 'id'), account.user.id)
    const message = requireMessage(place, param(c, 'mid'))
    if (!message.poll) throw unknown('MESSAGE')
    if (message.authorId !== account.user.id && !allows(place.rights, 'MANAGE_MESSAGES')) {
      throw missingPermission('MANAGE_MESSAGES')
    }
    // expiresAt stays as it was; only the flag marks the early end. A poll that has already ended
    // is not refused: the flag is set again and the change announced again.
    message.poll.ended = true
    messageChanged(platform, message, 'poll')
    return c.json(view(message, account))
  })

  // ── Announcements ───────────────────────────────────────────────────────────────────────────────────────────────

  app.post('/channels/:id/messages/:mid/crosspost', (c) => {
    const account = me(c)
    const place = requirePlace(platform.world, param(c, 'id'), account.user.id)
    const message = requireMessage(place, param(c, 'mid'))
    const { channel, community } = place
    if (channel?.type !== 'ANNOUNCEMENT' || !community) throw invalid('Yalnızca duyurular yayınlanabilir.')
    // Authors may publish their own announcement while they can still write in the channel; for
    // anyone else's it takes MANAGE_MESSAGES.
    const own = message.authorId === account.user.id && allows(place.rights, 'SEND_MESSAGES')
    if (!own && !allows(place.rights, 'MANAGE_MESSAGES')) throw missingPermission('MANAGE_MESSAGES')
    if (message.flags & FLAG_CROSSPOSTED) throw conflict('Bu mesaj zaten yayınlandı.')
    // Set before the copies go out, so a second request meets the conflict above and followers do
    // not get the message twice. Flags of 1 become 1 | 4 = 5.
    message.flags |= FLAG_CROSSPOSTED
    messageChanged(platform, message, 'flags')
    for (const { id: followerId, channelId, name, avatarUrl } of platform.world.followersOf(channel.id)) {
      // Checked again for each publication, because a channel may have changed since it began to
      // follow. A follower that fails is skipped and the rest still receive the message.
      if (!mayQuote(platform.world, channel.id, channelId)) continue
      // The copy has no author account (null) and appears under the follower webhook's name and
      // avatar. Only the text is carried over, and meta.crosspost records where it came from.
      postMessage(platform, channelId, null, {
        content: message.content,
        webhook: { id: followerId, name, avatar: avatarUrl },
        meta: {
          crosspost: {
            messageId: message.id,
            channelId: channel.id,
            communityId: community.id,
            communityName: community.name,
            channelName: channel.name,
          },
        },
      })
    }
    return c.json(view(message, account))
  })

  app.get('/channels/:id/followers', (c) => {
    const place = requirePlace(platform.world, param(c, 'id'), me(c).user.id)
    // Reduced to the two ids, so the other webhook fields do not leave the server.
    return c.json({ followers: platform.world.followersOf(place.id).map(({ id, channelId }) => ({ id, channelId })) })
  })

  app.post('/channels/:id/followers', async (c) => {
    const userId = me(c).user.id
    const { channel, community } = requirePlace(platform.world, param(c, 'id'), userId)
    const { webhookChannelId: channelId } = await body(c, z.object({ webhookChannelId: id }))
    // The caller needs MANAGE_WEBHOOKS in the receiving channel, but only ordinary access to the
    // one being followed.
    const target = requirePlace(platform.world, channelId, userId, 'MANAGE_WEBHOOKS')
    if (channel?.type !== 'ANNOUNCEMENT' || !community) throw invalid('Yalnızca duyuru kanalları takip edilebilir.')
    // A conversation can be a valid place but has no community to own the webhook, so it is
    // answered like a channel that does not exist.
    if (!target.community) throw unknown('CHANNEL')
    if (!mayQuote(platform.world, channel.id, channelId)) {
      throw invalid('Yaş sınırlı bir kanalın duyuruları yalnızca yaş sınırlı bir kanala gelebilir.', 'webhookChannelId')
    }
    // A channel can follow the same source only once; a second entry would make each announcement
    // arrive twice.
    if (platform.world.followersOf(channel.id).some((follower) => follower.channelId === channelId)) {
      throw conflict('Bu kanal zaten takip ediyor.')
    }
    // Following is stored as a webhook in the receiving community, with sourceId naming the
    // announcing channel. The name and avatar are taken at this moment, for example "Demo #haber",
    // and crosspost uses the stored values.
    addWebhook(platform.world, target.community.id, {
      channelId,
      name: `${community.name} #${channel.name}`,
      avatarUrl: community.iconUrl,
      creatorId: userId,
      sourceId: channel.id,
    })
    webhooksChanged(platform, target.community.id)
    return c.body(null, 204)
  })
}
