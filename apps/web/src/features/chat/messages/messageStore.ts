/**
 * The messages that the client shows: a window for each conversation, the pinned lists, and the authors seen. What the
 * user writes enters here first and stays until the server has it or the user drops it.
 */

import type {
  MessagePatch,
  MessageRecord,
  PollVoteEvent,
  ReactionEvent,
  ServerMessage,
  Snowflake,
  ThreadSummary,
} from '@kelva/contract/records'
import { create } from 'zustand'
import { onAccountChange } from '../../../core/account/accountReset'
import { useSessionStore } from '../../../core/account/session'
import { findWritersBy, knownPlainText } from '../../../core/markup/knownText'
import { getScrollAnchor } from '../../../core/messages/drafts'
import {
  type AuthorCache,
  applyIncomingMessage,
  applyReactionUpdate,
  bulkDeleteMessageItems,
  deleteMessageItem,
  emptyMessageWindow,
  MAX_CACHED_CHANNELS,
  type MessageWindow,
  mergeAuthorCache,
  outdateWindow,
  patchThreadSummary,
  shortenWindow,
  toMessageItem,
} from '../../../core/messages/window'
import { ApiError, isPassing } from '../../../core/server/api'
import { createWriteBook } from '../../../core/server/writeBook'
import * as requests from './api'
import { createPageLoads, type PageMode, type WindowChange } from './pageLoads'
import { createSendQueue, withCopies } from './sendQueue'
import {
  addMissingMessage,
  applyPollVoteToWindow,
  applyUpdateToWindow,
  isUnsent,
  mergePage,
  type OutgoingMessage,
  restoreMessage,
  withoutSent,
} from './windowChanges'

type ById<Value> = Record<Snowflake, Value>

const QUOTE_LENGTH = 200
const MAX_MESSAGES = 1000

export interface PinsState {
  /** Null before the first answer. */
  items: MessageRecord[] | null
  status: 'loading' | 'ready' | 'error'
  /** The server's list has changed since. */
  stale: boolean
}

export type ThreadSummaryPatch = Partial<ThreadSummary> | ((summary: ThreadSummary) => Partial<ThreadSummary>) | null

export interface MessageState {
  channels: ById<MessageWindow>
  /** Unsent messages whose window is gone or shows older history. They return with the newest page. */
  outbox: ById<MessageRecord[]>
  /** Unsent messages that were deleted although they may have arrived, by nonce. */
  withdrawn: Record<string, MessageRecord>
  pins: ById<PinsState>
  authors: AuthorCache
  meId: Snowflake | null
  /** The gateway session that the windows belong to. */
  sessionId: string | null
  /** Most recently used channels first. */
  recent: Snowflake[]
}

/** Loads never fail to their caller; writes fail with the request's error, after their effect was taken back. */
export interface MessageStore extends MessageState {
  /** `asked` is the newest page, when somebody has asked for it already. */
  loadLatest(channelId: Snowflake, asked?: Promise<ServerMessage[]>): Promise<void>
  loadAround(channelId: Snowflake, messageId: Snowflake): Promise<void>
  /** Requests the page again that could not be loaded. */
  loadAgain(channelId: Snowflake): Promise<void>
  loadBefore(channelId: Snowflake): Promise<void>
  loadAfter(channelId: Snowflake): Promise<void>
  jumpToPresent(channelId: Snowflake): Promise<void>
  /** Drops the oldest messages of a long window that was left at its end or is read there, but none from `keptId` on. */
  shorten(channelId: Snowflake, keptId: Snowflake | null): void
  clearAnchor(channelId: Snowflake): void
  /** Settles once the server has the message, or once it is refused, deleted or no longer tried: after minutes even. */
  send(message: OutgoingMessage): Promise<ServerMessage>
  /** Sends a failed message again; null when there is none or when it fails again. */
  retry(channelId: Snowflake, key: string): Promise<ServerMessage | null>
  discard(channelId: Snowflake, key: string): void
  edit(channelId: Snowflake, messageId: Snowflake, content: string): Promise<void>
  remove(channelId: Snowflake, messageId: Snowflake, options: { tombstone: boolean }): Promise<void>
  toggleReaction(channelId: Snowflake, messageId: Snowflake, emoji: string): Promise<void>
  setPinned(channelId: Snowflake, messageId: Snowflake, pinned: boolean): Promise<void>
  loadPins(channelId: Snowflake): Promise<void>
  applyCreate(message: ServerMessage): void
  applyUpdate(patch: MessagePatch): void
  applyDelete(event: { id: Snowflake; channelId: Snowflake; deletedBy?: Snowflake | null }, tombstone: boolean): void
  applyBulkDelete(event: { channelId: Snowflake; ids: Snowflake[] }, tombstone: boolean): void
  applyReaction(event: ReactionEvent, added: boolean): void
  applyPollVote(event: PollVoteEvent): void
  applyPinsUpdate(channelId: Snowflake): void
  applyThreadSummary(threadId: Snowflake, patch: ThreadSummaryPatch, parentId?: Snowflake | null): void
  /** Keeps a conversation that is on the screen through new gateway sessions, until the returned function is called. */
  show(channelId: Snowflake): () => void
  onReady(sessionId: string, userId: Snowflake): void
  /** Drops all windows and pinned lists. What is not sent yet stays. */
  invalidateAll(): void
  /** The same for some channels. */
  forget(channelIds: readonly Snowflake[]): void
  /** Drops everything, for another user. */
  reset(): void
  touch(channelId: Snowflake): void
  setMe(userId: Snowflake | null): void
}

const EMPTY: MessageState = {
  channels: {},
  outbox: {},
  withdrawn: {},
  pins: {},
  authors: {},
  meId: null,
  sessionId: null,
  recent: [],
}

const loads = createPageLoads()
const switches = createWriteBook<boolean>()
const texts = createWriteBook<Pick<MessageRecord, 'content' | 'editedAt'>>()
/** The conversations on the screen, one entry for each view. */
const onScreen: Snowflake[] = []
/** The youngest request for each pinned list. */
const pinLoads = new Map<Snowflake, object>()

const deletionKey = (messageId: Snowflake) => `delete ${messageId}`
const pinKey = (messageId: Snowflake) => `pin ${messageId}`
const reactionKey = (messageId: Snowflake, emoji: string) => `react ${messageId} ${emoji}`

const asApiError = (error: unknown) => (error instanceof ApiError ? error : new ApiError(0, 'NETWORK', ''))
const codeOf = (error: unknown) => asApiError(error).code

export const useMessageStore = create<MessageStore>()((set, get, { subscribe }) => {
  const windowOf = (channelId: Snowflake) => get().channels[channelId]
  const itemOf = (channelId: Snowflake, messageId: Snowflake) =>
    windowOf(channelId)?.items.find((item) => item.id === messageId)

  function changeWindow(channelId: Snowflake, change: WindowChange): void {
    set((state) => {
      const window = state.channels[channelId]
      const next = window && change(window)
      return !next || next === window ? state : { channels: { ...state.channels, [channelId]: next } }
    })
  }

  /** Applies what the server announced, now and again on every page that was asked for before. */
  function applyLasting(channelId: Snowflake, change: WindowChange): void {
    loads.record(channelId, change)
    changeWindow(channelId, change)
  }

  function ensureWindow(channelId: Snowflake): void {
    if (windowOf(channelId)) return
    set((state) => ({ channels: { ...state.channels, [channelId]: emptyMessageWindow(channelId) } }))
    get().touch(channelId)
  }

  function rememberAuthors(messages: readonly ServerMessage[]): void {
    set((state) => {
      const authors = mergeAuthorCache(state.authors, messages)
      return authors === state.authors ? state : { authors }
    })
  }

  /**
   * After a lost session the rows are loaded again: returns another page to load, if the reader has scrolled out of the
   * first one meanwhile. A jump has no such page: it leads to a message that the old rows lack.
   */
  function pageOfReader(
    channelId: Snowflake,
    around: Snowflake | undefined,
    page: readonly ServerMessage[],
  ): requests.PagePosition | null {
    const window = windowOf(channelId)
    if (!window || window.isCurrent || window.generation === 0) return null
    if (around && !window.items.some(({ id }) => id === around)) return null
    const place = getScrollAnchor(channelId)
    if (!place) return around && !window.hasMoreAfter ? {} : null
    return place === around || page.some(({ id }) => id === place) ? null : { around: place }
  }

  /** Loads a page and adds it to the window. */
  async function loadPage(
    channelId: Snowflake,
    mode: PageMode,
    position: requests.PagePosition,
    asked?: Promise<ServerMessage[]>,
  ) {
    const load = loads.begin(channelId, mode)
    try {
      const page = await (asked ?? requests.fetchMessages(channelId, position))
      if (!loads.complete(channelId, load, page)) return
      const other = pageOfReader(channelId, position.around, page)
      if (other) return loadPage(channelId, other.around ? 'around' : 'latest', other)
      rememberAuthors(page)
      set((state) => {
        const window = state.channels[channelId]
        if (!window) return state
        const waiting = state.outbox[channelId] ?? []
        const merged = mergePage(window, waiting, page, mode, position.around, getScrollAnchor(channelId))
        const next = load.missed.reduce((current, change) => change(current), merged.window)
        return {
          channels: { ...state.channels, [channelId]: next },
          outbox: withCopies(state.outbox, channelId, merged.waiting),
        }
      })
      queue.hear(page)
    } catch (error) {
      if (!loads.fail(channelId, load)) return
      changeWindow(channelId, (window) => {
        if (mode === 'before') return { ...window, loadingBefore: false }
        if (mode === 'after') return { ...window, loadingAfter: false }
        const failure = { error: asApiError(error), around: position.around ?? null }
        // Whoever may no longer read a conversation does not keep it on the screen.
        const isRefused = !window.isCurrent && !isPassing(failure.error)
        const left = isRefused ? { ...emptyMessageWindow(channelId), items: window.items.filter(isUnsent) } : window
        return { ...left, status: 'error', failure }
      })
    }
  }

  function loadWindow(
    channelId: Snowflake,
    mode: 'latest' | 'around',
    position: requests.PagePosition = {},
    asked?: Promise<ServerMessage[]>,
  ) {
    ensureWindow(channelId)
    changeWindow(channelId, (window) => ({ ...window, status: window.isCurrent ? 'ready' : 'loading' }))
    return loadPage(channelId, mode, position, asked)
  }

  const queue = createSendQueue({ get, set, subscribe, ensureWindow, isJumping: loads.isJumping })

  return {
    ...EMPTY,

    loadLatest: (channelId, asked) => loadWindow(channelId, 'latest', {}, asked),
    loadAround: (channelId, messageId) => loadWindow(channelId, 'around', { around: messageId }),

    async loadAgain(channelId) {
      const failure = windowOf(channelId)?.failure
      if (failure) await (failure.around ? get().loadAround(channelId, failure.around) : get().loadLatest(channelId))
    },

    async loadBefore(channelId) {
      const window = windowOf(channelId)
      const before = loads.edge(channelId, 'before')
      if (!window?.hasMoreBefore || window.loadingBefore || !window.isCurrent || !before) return
      changeWindow(channelId, (current) => ({ ...current, loadingBefore: true }))
      await loadPage(channelId, 'before', { before })
    },

    async loadAfter(channelId) {
      const window = windowOf(channelId)
      const after = loads.edge(channelId, 'after')
      if (!window?.hasMoreAfter || window.loadingAfter || !window.isCurrent || !after) return
      changeWindow(channelId, (current) => ({ ...current, loadingAfter: true }))
      await loadPage(channelId, 'after', { after })
    },

    async jumpToPresent(channelId) {
      const window = windowOf(channelId)
      if (window?.isCurrent && !window.hasMoreAfter) {
        // A page on its way would lead away again.
        loads.endJump(channelId)
        get().clearAnchor(channelId)
      } else await get().loadLatest(channelId)
    },

    shorten(channelId, keptId) {
      const window = windowOf(channelId)
      // An older page is on its way, which belongs before the messages that would be dropped.
      if (!window || window.hasMoreAfter || window.loadingBefore || loads.isJumping(channelId)) return
      if (getScrollAnchor(channelId) !== null) return
      const shorter = shortenWindow(window, keptId)
      if (shorter === window) return
      loads.startAt(channelId, shorter.items[0]!.id)
      changeWindow(channelId, () => shorter)
    },

    clearAnchor: (channelId) =>
      changeWindow(channelId, (window) => (window.anchorId === null ? window : { ...window, anchorId: null })),

    send: queue.send,
    retry: queue.retry,
    discard: queue.discard,

    async edit(channelId, messageId, content) {
      const before = itemOf(channelId, messageId)
      const edited = { content, editedAt: new Date().toISOString() }
      const write = (window: MessageWindow, patch: Partial<ServerMessage>) =>
        applyUpdateToWindow(window, { ...patch, id: messageId, channelId }, quoteText)
      // A later edit, or the gateway's word on this one, is newer than the answer. The message may also be hidden just now,
      // by a deletion that fails.
      const settle = (patch: Partial<ServerMessage>) =>
        applyLasting(channelId, (window) => {
          const item = window.items.find(({ id }) => id === messageId)
          return item?.content === content && item.editedAt === edited.editedAt ? write(window, patch) : window
        })
      changeWindow(channelId, (window) => write(window, edited))
      await texts.write(
        messageId,
        { from: before ?? edited, to: edited },
        async () => settle(await requests.editMessage(channelId, messageId, content)),
        (_, known) => settle({ content: known.content, editedAt: known.editedAt }),
      )
    },

    async remove(channelId, messageId, { tombstone }) {
      const before = windowOf(channelId)
      changeWindow(channelId, (window) => deleteMessageItem(window, { id: messageId, deletedBy: null }, tombstone))
      const meanwhile = loads.collectChanges(channelId)
      try {
        await switches.write(
          deletionKey(messageId),
          { from: false, to: true },
          () => requests.deleteMessage(channelId, messageId),
          (error) => {
            if (!before || codeOf(error) === 'UNKNOWN_MESSAGE') return
            changeWindow(channelId, (window) =>
              // A page that was loaded since is newer.
              window.generation === before.generation
                ? meanwhile.changes.reduce(
                    (current, change) => change(current),
                    restoreMessage(window, before, messageId),
                  )
                : window,
            )
          },
        )
      } finally {
        meanwhile.stop()
      }
    },

    async toggleReaction(channelId, messageId, emoji) {
      const { meId } = get()
      const message = itemOf(channelId, messageId)
      if (!message || !meId) return
      const add = !message.reactions.some((reaction) => reaction.emoji === emoji && reaction.me)
      const react = (added: boolean) =>
        changeWindow(channelId, (window) =>
          applyReactionUpdate(window, { messageId, emoji, userId: meId }, added, meId),
        )
      react(add)
      await switches.write(
        reactionKey(messageId, emoji),
        { from: !add, to: add },
        () => requests.setReaction(channelId, messageId, emoji, add),
        () => react(!add),
      )
    },

    async setPinned(channelId, messageId, pinned) {
      const write = (value: boolean) =>
        changeWindow(channelId, (window) =>
          applyUpdateToWindow(window, { id: messageId, channelId, pinned: value }, quoteText),
        )
      write(pinned)
      await switches.write(
        pinKey(messageId),
        { from: !pinned, to: pinned },
        () => requests.setMessagePinned(channelId, messageId, pinned),
        (_, known) => write(known),
      )
    },

    async loadPins(channelId) {
      const load = {}
      pinLoads.set(channelId, load)
      const change = (changes: Partial<PinsState>) =>
        set((state) => ({
          pins: {
            ...state.pins,
            [channelId]: { items: null, status: 'loading', stale: false, ...state.pins[channelId], ...changes },
          },
        }))
      change({ status: 'loading', stale: false })
      try {
        const items = await requests.fetchPins(channelId)
        if (pinLoads.get(channelId) !== load) return
        rememberAuthors(items)
        // A list that became stale on the way stays so.
        change({ items: items.map((message) => toMessageItem(message)), status: 'ready' })
      } catch {
        if (pinLoads.get(channelId) === load) change({ status: 'error' })
      }
    },

    applyCreate(message) {
      const { channelId } = message
      rememberAuthors([message])
      loads.record(channelId, (window) => addMissingMessage(window, message))
      changeWindow(channelId, (window) => applyIncomingMessage(window, message))
      // An open conversation is shortened earlier, by its view.
      if ((windowOf(channelId)?.items.length ?? 0) > MAX_MESSAGES) get().shorten(channelId, null)
      set((state) => {
        const waiting = state.outbox[channelId]
        const left = waiting && withoutSent(waiting, [message])
        return !left || left.length === waiting.length ? state : { outbox: withCopies(state.outbox, channelId, left) }
      })
      queue.hear([message])
    },

    applyUpdate(patch) {
      const { id, channelId, pinned, content, editedAt = null } = patch
      if (pinned !== undefined) switches.hear(pinKey(id), pinned)
      if (content !== undefined) texts.hear(id, { content, editedAt })
      applyLasting(channelId, (window) => applyUpdateToWindow(window, patch, quoteText))
      changePinnedList(channelId, (items) => {
        const index = items.findIndex((item) => item.id === id)
        if (index < 0) return pinned && isWhole(patch) ? [toMessageItem(patch), ...items] : items
        if (pinned === false) return items.toSpliced(index, 1)
        const { mentionedUserIds: _, ...fields } = patch
        return items.with(index, { ...items[index]!, ...fields })
      })
    },

    applyDelete({ id, channelId, deletedBy = null }, tombstone) {
      switches.hear(deletionKey(id), true)
      applyLasting(channelId, (window) => deleteMessageItem(window, { id, deletedBy }, tombstone))
      changePinnedList(channelId, (items) =>
        items.some((item) => item.id === id) ? items.filter((item) => item.id !== id) : items,
      )
    },

    applyBulkDelete({ channelId, ids }, tombstone) {
      for (const id of ids) switches.hear(deletionKey(id), true)
      applyLasting(channelId, (window) => bulkDeleteMessageItems(window, ids, tombstone))
    },

    applyReaction(event, added) {
      const { meId } = get()
      if (event.userId === meId) switches.hear(reactionKey(event.messageId, event.emoji), added)
      // Counts are not replayed on a page: it may have them already.
      changeWindow(event.channelId, (window) => applyReactionUpdate(window, event, added, meId))
    },

    applyPollVote: (event) =>
      changeWindow(event.channelId, (window) => applyPollVoteToWindow(window, event, get().meId)),

    applyPinsUpdate: (channelId) =>
      set((state) => {
        const pins = state.pins[channelId]
        return !pins || pins.stale ? state : { pins: { ...state.pins, [channelId]: { ...pins, stale: true } } }
      }),

    applyThreadSummary(threadId, patch, parentId) {
      for (const channelId of parentId ? [parentId] : Object.keys(get().channels)) {
        applyLasting(channelId, (window) => patchThreadSummary(window, threadId, patch))
      }
    },

    show(channelId) {
      onScreen.push(channelId)
      return () => void onScreen.splice(onScreen.indexOf(channelId), 1)
    },

    onReady(sessionId, userId) {
      const known = get()
      if (known.meId !== null && known.meId !== userId) known.reset()
      else if (known.sessionId !== null && known.sessionId !== sessionId) {
        const kept = Object.values(known.channels).filter(
          (window) => window.generation > 0 && onScreen.includes(window.channelId),
        )
        dropWindows(kept)
      }
      const isNewHere = get().meId === null
      set({ sessionId, meId: userId })
      if (isNewHere) void queue.takeLeft()
    },

    invalidateAll: () => dropWindows([]),

    forget(channelIds) {
      for (const id of channelIds) pinLoads.delete(id)
      set((state) => ({
        ...withoutWindows(state, channelIds),
        pins: without(state.pins, channelIds),
        recent: state.recent.filter((id) => !channelIds.includes(id)),
      }))
    },

    reset() {
      loads.forgetAll()
      pinLoads.clear()
      set(EMPTY)
      queue.forget()
    },

    touch(channelId) {
      set((state) => {
        if (state.recent[0] === channelId) return state
        const recent = [channelId, ...state.recent.filter((id) => id !== channelId)]
        const evicted = recent.splice(MAX_CACHED_CHANNELS)
        return evicted.length === 0 ? { recent } : { recent, ...withoutWindows(state, evicted) }
      })
    },

    setMe: (userId) => set({ meId: userId }),
  }

  function withoutWindows({ channels, outbox }: MessageState, channelIds: readonly Snowflake[]) {
    for (const id of channelIds) loads.forget(id)
    const gone = channelIds.flatMap((id) => channels[id] ?? [])
    return { channels: without(channels, channelIds), outbox: gone.reduce(parkUnsent, outbox) }
  }

  function dropWindows(kept: MessageWindow[]): void {
    loads.forgetAll()
    pinLoads.clear()
    set(({ channels, outbox, recent }) => ({
      channels: Object.fromEntries(kept.map((window) => [window.channelId, outdateWindow(window)])),
      pins: {},
      recent: recent.filter((id) => kept.some(({ channelId }) => channelId === id)),
      outbox: Object.values(channels)
        .filter((window) => !kept.includes(window))
        .reduce(parkUnsent, outbox),
    }))
  }

  function changePinnedList(channelId: Snowflake, change: (items: MessageRecord[]) => MessageRecord[]): void {
    set((state) => {
      const pins = state.pins[channelId]
      const items = pins?.items && change(pins.items)
      return !items || items === pins.items ? state : { pins: { ...state.pins, [channelId]: { ...pins, items } } }
    })
  }
})

function without<Value>(records: ById<Value>, ids: readonly Snowflake[]): ById<Value> {
  const others = { ...records }
  for (const id of ids) delete others[id]
  return others
}

/** Saves the unsent messages of a window that goes. */
function parkUnsent(outbox: ById<MessageRecord[]>, window: MessageWindow): ById<MessageRecord[]> {
  const copies = window.items.filter(isUnsent)
  return copies.length === 0
    ? outbox
    : withCopies(outbox, window.channelId, [...(outbox[window.channelId] ?? []), ...copies])
}

/** Broadcasts may carry changed fields only. */
function isWhole(patch: MessagePatch): patch is ServerMessage {
  return patch.content !== undefined
}

/** A reply's quote of a message: its first words, with people, roles and channels as the reader knows them. */
export function quoteText(content: string): string {
  return knownPlainText(content).slice(0, QUOTE_LENGTH)
}

findWritersBy((id) => useMessageStore.getState().authors[id])

// Here and not with the gateway's events: a message can be sent before any chat was shown.
onAccountChange(() => {
  const store = useMessageStore.getState()
  const { me, hasLeft } = useSessionStore.getState()
  // People who come back after an expired session find the messages that were not sent.
  if (me || hasLeft) store.reset()
  else store.invalidateAll()
})
