/**
 * The window of messages that a channel shows, and the pure steps that change it. A window and its items are never
 * changed in place, and a step that changes nothing returns the same window, so that views compare by identity.
 */

import { LIMITS } from '@kelva/contract/limits'
import type {
  MessageAuthor,
  MessageRecord,
  MessageReference,
  ServerMessage,
  Snowflake,
  ThreadSummary,
} from '@kelva/contract/records'
import { compareIdStrings } from '@kelva/contract/snowflake'
import { replaceEqualDeep } from '@tanstack/react-query'
import type { ApiError } from '../server/api'
import { updateReactionList } from './reactions'

export const MESSAGE_PAGE_SIZE = LIMITS.pageSize
/** Windows kept in memory; the least recently used go first. */
export const MAX_CACHED_CHANNELS = 24
/** A longer window loses its oldest messages while its reader is at the end, and keeps this many. */
const LONG_WINDOW = 500
const KEPT_MESSAGES = 250
/** Index of a fresh window's first item in the virtual list. Older pages lower it, so that the view keeps its place. */
export const LIST_INDEX_BASE = 1_000_000
/** Until the server confirms a message, its identifier is this and the nonce. */
export const LOCAL_ID_PREFIX = 'local:'

export interface MessageWindow {
  channelId: Snowflake
  /** Confirmed messages in the order of their identifiers, then the ones that are being sent or have failed. */
  items: MessageRecord[]
  hasMoreBefore: boolean
  /** Newer messages exist, so the window does not show the present. */
  hasMoreAfter: boolean
  /** State of the last full load. */
  status: 'idle' | 'loading' | 'ready' | 'error'
  loadingBefore: boolean
  loadingAfter: boolean
  firstItemIndex: number
  /** Increased by every full load whose rows replace all others. */
  generation: number
  /** Whether a page of this gateway session has come. Until then the rows are those of the last one, if any. */
  isCurrent: boolean
  /** The message that the window was loaded around. */
  anchorId: Snowflake | null
  /** The last full request that failed, until a page has come. */
  failure: LoadFailure | null
}

export interface LoadFailure {
  error: ApiError
  /** The message that the page should surround; null for the newest page. */
  around: Snowflake | null
}

export type AuthorCache = Record<Snowflake, MessageAuthor>

/** A key that the server hands back with the message, so that the sender recognises it. */
export function makeNonce(): string {
  const random = Math.floor(Math.random() * 1_000_000_000)
  return `${Date.now()}${String(random).padStart(9, '0')}`
}

export function emptyMessageWindow(channelId: Snowflake): MessageWindow {
  return {
    channelId,
    items: [],
    hasMoreBefore: true,
    hasMoreAfter: false,
    status: 'idle',
    loadingBefore: false,
    loadingAfter: false,
    firstItemIndex: LIST_INDEX_BASE,
    generation: 0,
    isCurrent: false,
    anchorId: null,
    failure: null,
  }
}

export function toMessageItem(message: ServerMessage, key: string = message.id): MessageRecord {
  const { mentionedUserIds: _, ...item } = message
  return { ...item, key }
}

/** Index of the first message that is not confirmed; these always come last. */
function localStart(items: readonly MessageRecord[]): number {
  let start = items.length
  while (start > 0 && items[start - 1]!.local) start--
  return start
}

/** Index of a confirmed message among the first `end` items, or −1. They are sorted, so the search is quick. */
function confirmedIndex(items: readonly MessageRecord[], id: Snowflake, end: number): number {
  let low = 0
  let high = end - 1
  while (low <= high) {
    const middle = (low + high) >> 1
    const order = compareIdStrings(items[middle]!.id, id)
    if (order === 0) return middle
    if (order < 0) low = middle + 1
    else high = middle - 1
  }
  return -1
}

function isAscending(items: readonly MessageRecord[]): boolean {
  return items.every((item, index) => index === 0 || compareIdStrings(items[index - 1]!.id, item.id) <= 0)
}

/** Confirmed messages by identifier, then the local ones in the order in which they were written. */
export function orderMessageItems(items: MessageRecord[]): MessageRecord[] {
  const confirmed = items.filter((item) => !item.local)
  const local = items.filter((item) => item.local)
  if (!isAscending(confirmed)) confirmed.sort((a, b) => compareIdStrings(a.id, b.id))
  return [...confirmed, ...local]
}

/** Records that go to everybody lack the viewer's own reactions and votes, so these come from the held message. */
export function carryMessageFlags<M extends Partial<ServerMessage>>(held: MessageRecord, incoming: M): M {
  const merged = { ...incoming }
  if (incoming.reactions) {
    merged.reactions = incoming.reactions.map((reaction) => ({
      ...reaction,
      me: held.reactions.find((known) => known.emoji === reaction.emoji)?.me ?? false,
    }))
  }
  if (incoming.poll && held.poll) merged.poll = { ...incoming.poll, myVotes: held.poll.myVotes }
  return merged
}

function updateHeldItem(held: MessageRecord, message: ServerMessage): MessageRecord {
  const { local: _local, draft: _draft, errorCode: _errorCode, friendsSince: _friendsSince, ...confirmed } = held
  const { mentionedUserIds: _, ...fields } = carryMessageFlags(held, message)
  return replaceEqualDeep(held, { ...confirmed, ...fields })
}

/**
 * Takes messages of the server into a window's items: known ones are updated in place, the copies of messages sent from
 * here are replaced and hand on their key, and the rest is added. `live` marks what is added as having just arrived.
 */
export function mergeMessageItems(
  items: MessageRecord[],
  messages: readonly ServerMessage[],
  live = false,
): MessageRecord[] {
  const end = localStart(items)
  let confirmed = items
  let local = items.slice(end)
  const added = new Map<Snowflake, MessageRecord>()

  for (const message of messages) {
    const index = confirmedIndex(items, message.id, end)
    const addedBefore = added.get(message.id)
    const copy = message.nonce ? local.find((item) => item.draft?.nonce === message.nonce) : undefined
    // Also when the message is held already: it may have come with a page, which does not tell whose copy it is.
    if (copy) local = local.filter((other) => other !== copy)
    if (index >= 0) {
      const held = confirmed[index]!
      const updated = updateHeldItem(held, message)
      if (updated === held) continue
      if (confirmed === items) confirmed = items.slice()
      confirmed[index] = updated
    } else if (addedBefore) {
      added.set(message.id, updateHeldItem(addedBefore, message))
    } else {
      const item = toMessageItem(message, copy?.key)
      if (copy ? copy.live : live) item.live = true
      added.set(message.id, item)
    }
  }

  if (added.size === 0) return local.length === items.length - end ? confirmed : [...confirmed.slice(0, end), ...local]
  const fresh = [...added.values()]
  const last = confirmed[end - 1]
  // A long window is copied only once, since this runs for every message that arrives.
  const before = end === confirmed.length ? confirmed : confirmed.slice(0, end)
  const merged = before.concat(fresh, local)
  const inOrder = isAscending(fresh) && (!last || compareIdStrings(last.id, fresh[0]!.id) < 0)
  return inOrder ? merged : orderMessageItems(merged)
}

/** The window of a lost gateway session, which stays on the screen until a new page has come. */
export const outdateWindow = (window: MessageWindow): MessageWindow => ({
  ...window,
  isCurrent: false,
  status: 'idle',
  failure: null,
  loadingBefore: false,
  loadingAfter: false,
})

/** Applies a function to every item; an item for which it returns nothing is dropped. */
export function mapMessageItems(
  window: MessageWindow,
  change: (item: MessageRecord) => MessageRecord | null | undefined,
): MessageWindow {
  let items: MessageRecord[] | null = null
  window.items.forEach((item, index) => {
    const result = change(item)
    if (result !== item) items ??= window.items.slice(0, index)
    if (result) items?.push(result)
  })
  return items ? { ...window, items } : window
}

/**
 * Takes in a message that the gateway announced. One that the window does not hold is added only while the window shows
 * the present; a window whose last reload failed still shows it.
 */
export function applyIncomingMessage(window: MessageWindow, message: ServerMessage): MessageWindow {
  const end = localStart(window.items)
  const held =
    confirmedIndex(window.items, message.id, end) >= 0 ||
    (!!message.nonce && window.items.slice(end).some((item) => item.draft?.nonce === message.nonce))
  if (!held && (window.hasMoreAfter || window.generation === 0)) return window
  const items = mergeMessageItems(window.items, [message], true)
  return items === window.items ? window : { ...window, items }
}

/** Whether a message is gone from the part of the history that the window shows. */
export function isMessageDeleted({ items, isCurrent, hasMoreBefore, hasMoreAfter }: MessageWindow, id: Snowflake) {
  const end = localStart(items)
  const index = confirmedIndex(items, id, end)
  if (index >= 0) return Boolean(items[index]!.deleted)
  const isBeyond = (edge: MessageRecord | undefined, side: -1 | 1) => !edge || compareIdStrings(id, edge.id) * side > 0
  return isCurrent && !(hasMoreBefore && isBeyond(items[0], -1)) && !(hasMoreAfter && isBeyond(items[end - 1], 1))
}

/** Drops the oldest messages of a long window, but none from `keptId` on. */
export function shortenWindow(window: MessageWindow, keptId: Snowflake | null): MessageWindow {
  const { items, firstItemIndex } = window
  if (items.length <= LONG_WINDOW) return window
  const kept = keptId === null ? -1 : confirmedIndex(items, keptId, localStart(items))
  const from = items.length - Math.max(KEPT_MESSAGES, kept < 0 ? 0 : items.length - kept)
  if (from === 0) return window
  return { ...window, items: items.slice(from), hasMoreBefore: true, firstItemIndex: firstItemIndex + from }
}

/** Shown to moderators instead of a deleted message. */
export function tombstoneMessage(
  item: MessageRecord,
  deletedBy: Snowflake | null,
  now: Date = new Date(),
): MessageRecord {
  return {
    ...item,
    content: '',
    attachments: [],
    embeds: [],
    reactions: [],
    poll: null,
    pinned: false,
    deleted: { by: deletedBy ?? item.author?.id ?? null, at: now.toISOString() },
  }
}

export function markReferenceDeleted(reference: MessageReference): MessageReference {
  return { ...reference, content: '', deleted: true }
}

function deleteItems(
  window: MessageWindow,
  ids: ReadonlySet<Snowflake>,
  deletedBy: Snowflake | null,
  tombstone: boolean,
): MessageWindow {
  return mapMessageItems(window, (item) => {
    if (ids.has(item.id)) return tombstone ? tombstoneMessage(item, deletedBy) : null
    const { reference } = item
    if (!reference || reference.deleted || !ids.has(reference.id)) return item
    return { ...item, reference: markReferenceDeleted(reference) }
  })
}

/** Deletes a message, or leaves a tombstone, and empties the quotes of its replies. */
export function deleteMessageItem(
  window: MessageWindow,
  event: { id: Snowflake; deletedBy: Snowflake | null },
  tombstone: boolean,
): MessageWindow {
  return deleteItems(window, new Set([event.id]), event.deletedBy, tombstone)
}

export function bulkDeleteMessageItems(
  window: MessageWindow,
  ids: readonly Snowflake[],
  tombstone: boolean,
): MessageWindow {
  return deleteItems(window, new Set(ids), null, tombstone)
}

export function applyReactionUpdate(
  window: MessageWindow,
  event: { messageId: Snowflake; emoji: string; userId: Snowflake },
  add: boolean,
  meId: Snowflake | null,
): MessageWindow {
  const index = confirmedIndex(window.items, event.messageId, localStart(window.items))
  const item = window.items[index]
  if (!item) return window
  const reactions = updateReactionList(item.reactions, event.emoji, event.userId, add, meId)
  if (reactions === item.reactions) return window
  return { ...window, items: window.items.with(index, { ...item, reactions }) }
}

/** Changes the summary of a thread on the message that started it; null takes it away. */
export function patchThreadSummary(
  window: MessageWindow,
  threadId: Snowflake,
  patch: Partial<ThreadSummary> | ((summary: ThreadSummary) => Partial<ThreadSummary>) | null,
): MessageWindow {
  return mapMessageItems(window, (item) => {
    const { thread } = item
    if (thread?.id !== threadId) return item
    if (patch === null) return { ...item, thread: null }
    const changes = typeof patch === 'function' ? patch(thread) : patch
    const next = replaceEqualDeep(thread, { ...thread, ...changes })
    return next === thread ? item : { ...item, thread: next }
  })
}

/** The last record seen of every author. */
export function mergeAuthorCache(
  cache: AuthorCache,
  messages: readonly { author: MessageAuthor | null; reference?: MessageReference | null }[],
): AuthorCache {
  let next = cache
  for (const { author, reference } of messages) {
    for (const seen of [author, reference?.author]) {
      if (!seen) continue
      const known = next[seen.id]
      if (
        known &&
        known.displayName === seen.displayName &&
        known.avatarUrl === seen.avatarUrl &&
        known.avatarArt === seen.avatarArt
      ) {
        continue
      }
      if (next === cache) next = { ...cache }
      next[seen.id] = seen
    }
  }
  return next
}
