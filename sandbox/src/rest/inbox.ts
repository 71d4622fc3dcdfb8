/** What a person may want to read: mentions, unread conversations and threads, and the messages they saved. */

import type { Snowflake } from '@kelva/contract/records'
import { compareIdStrings } from '@kelva/contract/snowflake'
import { INBOX_TABS } from '@kelva/contract/tables'
import { z } from 'zod'
import { body, type Family, me, pageLimit, pageOf, param, query } from '../http'
import { limitReached, unknown } from '../refusals'
import { findPlace } from '../rights'
import type { Account, MessageState } from '../state'
import { communitySummary, lastMessageOf, messageView, placeSummary, unreadMessages } from '../views'

/**
 * Checked only when a message is saved for the first time, so the note of an entry that is already
 * saved can still be changed at the limit.
 */
const MAX_SAVED = 1000
const SHOWN_MESSAGES = 10

export const inbox: Family = (app, platform) => {
  // A thread is looked up before a channel. An id that is neither, such as a direct conversation,
  // gets a null community while its place summary is still filled in.
  const context = (placeId: Snowflake, userId: Snowflake) => {
    const communityId =
      platform.world.threads.get(placeId)?.communityId ?? platform.world.channels.get(placeId)?.communityId
    const community = platform.world.communities.get(communityId ?? '')
    return {
      channel: placeSummary(platform.world, placeId, userId),
      community: community ? communitySummary(platform.world, community, platform.isOnline) : null,
    }
  }

  // Walks the stored notifications backwards, so the last one stored comes first. Each message is
  // looked up again, and one that is gone or lies in a place the reader can no longer see is
  // dropped.
  const mentions = (own: Account) => {
    const { id: userId } = own.user
    return own.notifications
      .filter((one) => (one.type === 'MENTION' || one.type === 'REPLY') && one.message && one.channel)
      .toReversed()
      .flatMap((one) => {
        const message = platform.world.findMessage(one.message?.id ?? '')
        if (!message || !findPlace(platform.world, message.channelId, userId)) return []
        const view = messageView(platform.world, message, userId)
        return [{ message: view, ...context(message.channelId, userId), reason: one.extra.reason ?? 'user' }]
      })
  }

  // Places the reader cannot see or has fully read leave no entry. With 40 unread messages the
  // entry carries 10 views but an unreadCount of 40. The entries are ordered by their last message
  // id, highest first.
  const unread = (own: Account, placeIds: Snowflake[]) => {
    const { id: userId } = own.user
    return placeIds
      .filter((placeId) => findPlace(platform.world, placeId, userId))
      .flatMap((placeId) => {
        const messages = unreadMessages(platform.world, own, placeId)
        if (!messages.length) return []
        return [
          {
            ...context(placeId, userId),
            messages: messages.slice(0, SHOWN_MESSAGES).map((message) => messageView(platform.world, message, userId)),
            mentionCount: own.readStates.get(placeId)?.mentionCount ?? 0,
            unreadCount: messages.length,
            lastMessageId: lastMessageOf(platform.world, placeId),
          },
        ]
      })
      .sort((a, b) => compareIdStrings(b.lastMessageId ?? '', a.lastMessageId ?? ''))
  }

  // Sorts by savedAt, latest first. An entry whose message is gone or hidden is skipped here but
  // stays in own.saved, so it still counts towards MAX_SAVED.
  const saved = (own: Account) =>
    [...own.saved]
      .sort(([, a], [, b]) => b.savedAt.localeCompare(a.savedAt))
      .flatMap(([messageId, { channelId, note, savedAt }]) => {
        const message = platform.world.messagesOf(channelId).find((one) => one.id === messageId)
        if (!message || !findPlace(platform.world, channelId, own.user.id)) return []
        const view = messageView(platform.world, message, own.user.id)
        return [{ messageId, message: view, ...context(channelId, own.user.id), note, savedAt }]
      })

  // Whatever is not mentions, saved or threads falls through to the last branch, which joins the
  // channels of the reader's communities with their conversations.
  const itemsOf = (own: Account, tab: (typeof INBOX_TABS)[number]): unknown[] => {
    const { world } = platform
    if (tab === 'mentions') return mentions(own)
    if (tab === 'saved') return saved(own)
    if (tab === 'threads') {
      const followed = [...world.threads.values()].filter((thread) => thread.members.has(own.user.id))
      return unread(
        own,
        followed.map((thread) => thread.id),
      )
    }
    const communities = world.communitiesOf(own.user.id)
    const channels = communities.flatMap((community) => world.channelsOf(community.id))
    return unread(
      own,
      [...channels, ...world.conversationsOf(own.user.id)].map((place) => place.id),
    )
  }

  app.get('/users/@me/inbox', (c) => {
    const asked = query(
      c,
      z.object({ tab: z.enum(INBOX_TABS).default('mentions'), cursor: z.string().optional(), limit: pageLimit(25) }),
    )
    const { items, next } = pageOf(itemsOf(me(c), asked.tab), asked.cursor, asked.limit)
    return c.json({ tab: asked.tab, items, nextCursor: next })
  })

  app.get('/users/@me/saved', (c) => {
    const asked = query(c, z.object({ cursor: z.string().optional(), limit: pageLimit(25) }))
    const { items, next } = pageOf(saved(me(c)), asked.cursor, asked.limit)
    return c.json({ items, nextCursor: next })
  })

  // Call this after own.saved has changed, because it reads the entry back: a present entry is
  // sent as saved with its note and time, an absent one as not saved with nulls.
  const savedChanged = (own: Account, message: Pick<MessageState, 'id' | 'channelId'>) => {
    const entry = own.saved.get(message.id)
    platform.toUser(own.user.id, 'SAVED_MESSAGE_UPDATE', {
      messageId: message.id,
      channelId: message.channelId,
      saved: Boolean(entry),
      note: entry?.note ?? null,
      savedAt: entry?.savedAt ?? null,
    })
  }

  app.put('/users/@me/saved/:messageId', async (c) => {
    const own = me(c)
    const message = platform.world.findMessage(param(c, 'messageId'))
    if (!message || !findPlace(platform.world, message.channelId, own.user.id)) throw unknown('MESSAGE')
    const { note } = await body(c, z.object({ note: z.string().max(256).nullish() }))
    const old = own.saved.get(message.id)
    if (!old && own.saved.size >= MAX_SAVED) throw limitReached(MAX_SAVED)
    // An omitted note keeps the old one, while an explicit null clears it. The first savedAt is
    // kept, so editing a note does not move the message to the top of the list.
    const entry = {
      channelId: message.channelId,
      note: note === undefined ? (old?.note ?? null) : note,
      savedAt: old?.savedAt ?? platform.world.iso(),
    }
    own.saved.set(message.id, entry)
    savedChanged(own, message)
    return c.json({ note: entry.note, savedAt: entry.savedAt })
  })

  app.delete('/users/@me/saved/:messageId', (c) => {
    const own = me(c)
    // Read before the deletion, since the event needs the entry's channelId and the message itself
    // may no longer exist. An id that was not saved sends no event and still answers 204.
    const entry = own.saved.get(param(c, 'messageId'))
    if (entry) {
      own.saved.delete(param(c, 'messageId'))
      savedChanged(own, { id: param(c, 'messageId'), channelId: entry.channelId })
    }
    return c.body(null, 204)
  })
}
