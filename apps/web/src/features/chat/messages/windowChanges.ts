/** How the message store changes a window beyond the general steps: pages, edits, votes, and unsent messages. */

import { HOUR_MS } from '@kelva/contract/durations'
import type {
  Attachment,
  MessageAuthor,
  MessageDraft,
  MessagePatch,
  MessagePoll,
  MessageRecord,
  MessageReference,
  PollDraft,
  PollVoteEvent,
  ServerMessage,
  Snowflake,
} from '@kelva/contract/records'
import { compareIdStrings } from '@kelva/contract/snowflake'
import { replaceEqualDeep } from '@tanstack/react-query'
import {
  applyIncomingMessage,
  carryMessageFlags,
  LIST_INDEX_BASE,
  LOCAL_ID_PREFIX,
  MESSAGE_PAGE_SIZE,
  type MessageWindow,
  mapMessageItems,
  mergeMessageItems,
  orderMessageItems,
} from '../../../core/messages/window'
import type { PageMode } from './pageLoads'

/** An around page holds half of its messages up to the anchor and the rest after it. */
const HALF_PAGE = Math.ceil(MESSAGE_PAGE_SIZE / 2)

export const isUnsent = (item: MessageRecord) => item.local !== undefined

/** Drops the copies of messages that the server turns out to have. */
export function withoutSent(
  unsent: readonly MessageRecord[],
  messages: readonly Pick<ServerMessage, 'nonce'>[],
): MessageRecord[] {
  const nonces = new Set(messages.map((message) => message.nonce))
  return unsent.filter((copy) => !copy.draft || !nonces.has(copy.draft.nonce))
}

/**
 * Takes a page into a window. Unsent messages belong behind the newest one: a window that shows older history hands them
 * over to `waiting`, and takes them back as soon as it reaches the present.
 */
export function mergePage(
  window: MessageWindow,
  waiting: MessageRecord[],
  page: ServerMessage[],
  mode: PageMode,
  anchorId: Snowflake | null = null,
  place: Snowflake | null = null,
): { window: MessageWindow; waiting: MessageRecord[] } {
  const isFull = page.length >= MESSAGE_PAGE_SIZE

  if (mode === 'before') {
    const items = mergeMessageItems(window.items, page)
    const growth = Math.max(0, items.length - window.items.length)
    const firstItemIndex = window.firstItemIndex - growth
    return {
      window: { ...window, items, hasMoreBefore: isFull, loadingBefore: false, firstItemIndex },
      waiting: withoutSent(waiting, page),
    }
  }

  if (mode === 'after') {
    const items = mergeMessageItems(isFull ? window.items : [...window.items, ...waiting], page)
    return {
      window: { ...window, items, hasMoreAfter: isFull, loadingAfter: false },
      waiting: isFull ? withoutSent(waiting, page) : [],
    }
  }

  const upToAnchor = anchorId ? page.filter((message) => compareIdStrings(message.id, anchorId) <= 0).length : 0
  const hasMoreAfter = anchorId !== null && page.length - upToAnchor >= MESSAGE_PAGE_SIZE - HALF_PAGE
  const items = mergeMessageItems([...waiting, ...window.items.filter(isUnsent)], page)
  const returning = returningRows(window, items, anchorId, place)
  return {
    window: {
      ...window,
      items: (returning?.items ?? items).filter((item) => !hasMoreAfter || !isUnsent(item)),
      hasMoreBefore: anchorId ? upToAnchor >= HALF_PAGE : isFull,
      hasMoreAfter,
      status: 'ready',
      failure: null,
      loadingBefore: false,
      loadingAfter: false,
      firstItemIndex: returning?.firstItemIndex ?? LIST_INDEX_BASE,
      generation: window.generation + (returning ? 0 : 1),
      isCurrent: true,
      anchorId: returning ? null : anchorId,
    },
    waiting: hasMoreAfter ? items.filter(isUnsent) : [],
  }
}

/**
 * The items of the first page after a lost session, if they include the rows around the reader: these keep their keys
 * and their places in the list, so that nothing moves, and no voice message stops. `place` is null at the end.
 */
function returningRows(
  window: MessageWindow,
  items: MessageRecord[],
  anchorId: Snowflake | null,
  place: Snowflake | null,
): Pick<MessageWindow, 'items' | 'firstItemIndex'> | null {
  if (window.isCurrent || window.generation === 0) return null
  const held = new Map(window.items.map((item, index) => [item.id, { item, index }]))
  // A jump leads to a message that the old rows lack; going back to the newest messages leaves them.
  if (anchorId ? !held.has(anchorId) : window.hasMoreAfter) return null
  const index = place
    ? items.findIndex(({ id }) => id === place)
    : items.findLastIndex((item) => !isUnsent(item) && held.has(item.id))
  const before = held.get(items[index]?.id ?? '')
  if (!before) return null
  return {
    items: items.map((item) => {
      const old = held.get(item.id)?.item
      return old ? replaceEqualDeep(old, { ...item, key: old.key }) : item
    }),
    firstItemIndex: window.firstItemIndex + before.index - index,
  }
}

/** For a copy of a message that may be older than what the window holds: it adds the message but overwrites nothing. */
export function addMissingMessage(window: MessageWindow, message: ServerMessage): MessageWindow {
  return window.items.some((item) => item.id === message.id) ? window : applyIncomingMessage(window, message)
}

/** Lays a patch over its message and, when the text changed, over the quotes of its replies. */
export function applyUpdateToWindow(
  window: MessageWindow,
  patch: MessagePatch,
  quoteText: (content: string) => string,
): MessageWindow {
  if (!window.items.some((item) => item.id === patch.id)) return window
  const { mentionedUserIds: _, ...fields } = patch
  const quote = patch.content === undefined ? null : quoteText(patch.content)
  return mapMessageItems(window, (item) => {
    if (item.id === patch.id) return replaceEqualDeep(item, { ...item, ...carryMessageFlags(item, fields) })
    const { reference } = item
    if (quote === null || reference?.id !== patch.id || reference.content === quote) return item
    return { ...item, reference: { ...reference, content: quote } }
  })
}

/** The poll with the counts that a vote left, and the signed-in user's own choice when the vote was theirs. */
export function pollAfterVote(poll: MessagePoll, event: PollVoteEvent, meId: Snowflake | null): MessagePoll {
  const votes = new Map(event.poll.options.map((option) => [option.id, option.votes]))
  return {
    ...poll,
    options: poll.options.map((option) => ({ ...option, votes: votes.get(option.id) ?? option.votes })),
    totalVotes: event.poll.totalVotes,
    myVotes: event.userId === meId ? [...event.optionIds] : poll.myVotes,
  }
}

export function applyPollVoteToWindow(
  window: MessageWindow,
  event: PollVoteEvent,
  meId: Snowflake | null,
): MessageWindow {
  return mapMessageItems(window, (item) => {
    const { poll } = item
    if (item.id !== event.messageId || !poll) return item
    return replaceEqualDeep(item, { ...item, poll: pollAfterVote(poll, event, meId) })
  })
}

/** Undoes a deletion that the server refused: the message comes back, and so do the quotes of its replies. */
export function restoreMessage(window: MessageWindow, before: MessageWindow, messageId: Snowflake): MessageWindow {
  const message = before.items.find((item) => item.id === messageId)
  if (!message) return window
  const quotes = new Map(before.items.map((item) => [item.id, item.reference]))
  const items = window.items
    .filter((item) => item.id !== messageId)
    .map((item) => {
      const quote = item.reference?.id === messageId && item.reference.deleted && quotes.get(item.id)
      return quote ? { ...item, reference: quote } : item
    })
  const current = window.items.find((item) => item.id === messageId)
  return { ...window, items: orderMessageItems([...items, current && !current.deleted ? current : message]) }
}

export interface OutgoingMessage {
  channelId: Snowflake
  communityId: Snowflake | null
  author: MessageAuthor | null
  body: MessageDraft
  /** The message replied to. */
  reference?: MessageReference | null
  attachments?: Attachment[]
}

/** The copy may be stored in the browser, where a person's own record with their address does not belong. */
const publicPart = ({ id, username, displayName, avatarUrl, avatarArt }: MessageAuthor): MessageAuthor => ({
  id,
  username,
  displayName,
  avatarUrl,
  avatarArt,
})

/** The copy in the list until the server has confirmed the message. */
export function buildPendingMessage(message: OutgoingMessage, now: Date = new Date()): MessageRecord {
  const { channelId, communityId, body, reference = null, attachments = [] } = message
  return {
    id: LOCAL_ID_PREFIX + body.nonce,
    key: body.nonce,
    channelId,
    communityId,
    type: body.poll ? 'POLL' : body.voiceNote ? 'VOICE_NOTE' : reference ? 'REPLY' : 'DEFAULT',
    author: message.author && publicPart(message.author),
    authorName: null,
    authorAvatar: null,
    webhookId: null,
    content: body.content,
    createdAt: now.toISOString(),
    editedAt: null,
    pinned: false,
    mentions: [],
    mentionRoles: [],
    mentionEveryone: false,
    flags: body.flags ?? 0,
    replyPing: body.replyPing ?? true,
    reference,
    attachments,
    embeds: [],
    reactions: [],
    poll: body.poll ? pendingPoll(body.poll, now) : null,
    thread: null,
    meta: null,
    ...(body.mediaTsMs !== undefined && { mediaTsMs: body.mediaTsMs }),
    nonce: body.nonce,
    deleted: null,
    local: 'pending',
    draft: body,
    live: true,
  }
}

function pendingPoll(draft: PollDraft, now: Date): MessagePoll {
  return {
    question: draft.question,
    options: draft.options.map(({ text, emoji }, index) => ({ id: index + 1, text, emoji: emoji ?? null, votes: 0 })),
    allowMultiselect: draft.allowMultiselect,
    expiresAt: new Date(now.getTime() + draft.durationHours * HOUR_MS).toISOString(),
    ended: false,
    totalVotes: 0,
    myVotes: [],
  }
}
