/**
 * What the user has written and the server does not have yet. Each conversation has one queue: its messages are sent one
 * after another, in the order in which they were written. One that does not get through is tried again, and the others
 * wait behind it, until it has failed so often that it must be its own fault.
 */

import type { IsoTime, MessageRecord, ServerMessage, Snowflake } from '@kelva/contract/records'
import type { StoreApi } from 'zustand'
import { useSessionStore } from '../../../core/account/session'
import { nextChance, RETRIED_FOR_MS } from '../../../core/gateway/nextChance'
import { orderMessageItems, tombstoneMessage } from '../../../core/messages/window'
import { useGatewayStore } from '../../../core/realtime/store'
import { ApiError, isPassing } from '../../../core/server/api'
import * as requests from './api'
import { keepMessages } from './keptMessages'
import type { MessageState, MessageStore } from './messageStore'
import { buildPendingMessage, isUnsent, type OutgoingMessage, withoutSent } from './windowChanges'

/** After as many failures the messages behind it pass it, but not during a short outage of the server. */
const PASSED_AFTER = 3
const LONG_OUTAGE_MS = 20_000
/** Most failures are those of a single request. */
const FIRST_PAUSE_MS = 1000

type Copies = MessageState['outbox']

interface MessageParts extends Pick<StoreApi<MessageStore>, 'subscribe'> {
  get: () => MessageStore
  set: (change: (state: MessageStore) => Partial<MessageStore>) => void
  ensureWindow: (channelId: Snowflake) => void
  isJumping: (channelId: Snowflake) => boolean
}

interface Sender {
  answer: Promise<ServerMessage>
  resolve: (message: ServerMessage) => void
  reject: (reason: ApiError) => void
}

const isPending = ({ local }: MessageRecord) => local === 'pending'
const ageOf = ({ createdAt }: MessageRecord) => Date.now() - Date.parse(createdAt)
/** Failures that every other message would meet as well. */
const isForAll = ({ status }: ApiError) => status === 429 || status === 401
/** For how long a busy server, or slow mode, wants to be left alone. */
const askedPause = ({ retryAfter = 0 }: ApiError) => retryAfter * 1000
const unreached = () => new ApiError(0, 'NETWORK', '')
const withdrawal = () => new ApiError(0, 'ABORTED', 'İptal edildi.')

/** Since when the user is a friend of the other person in a conversation between two. */
function friendshipIn(channelId: Snowflake): IsoTime | null {
  const { privateChannels, relationships } = useGatewayStore.getState()
  const conversation = privateChannels[channelId]
  const other = conversation?.type === 'DM' ? relationships[conversation.recipients[0]?.id ?? ''] : undefined
  return other?.type === 'FRIEND' ? other.since : null
}

export function createSendQueue({ get, set, subscribe, ensureWindow, isJumping }: MessageParts) {
  /** Who waits for the end of a message, by its key. */
  const senders = new Map<string, Sender>()
  /** The conversations whose messages are being sent, each with what ends the pause before the next try. */
  const running = new Map<Snowflake, () => void>()
  const { hasOthers, takeLeft } = keepMessages(() => allUnsent(get()), subscribe, takeBack)

  /** In the order in which they were written. */
  function unsentIn(channelId: Snowflake): MessageRecord[] {
    const { channels, outbox } = get()
    return [...(outbox[channelId] ?? []), ...(channels[channelId]?.items ?? [])].filter(isUnsent)
  }

  const findCopy = (channelId: Snowflake, key: string) => unsentIn(channelId).find((item) => item.key === key)

  /** Changes an unsent message, wherever it waits; what the server has confirmed meanwhile is left alone. */
  function changeCopy(channelId: Snowflake, key: string, change: (copy: MessageRecord) => MessageRecord | null): void {
    if (!findCopy(channelId, key)) return
    const apply = (items: MessageRecord[]) =>
      items.flatMap((item) => (item.key === key && isUnsent(item) ? (change(item) ?? []) : item))
    set((state) => {
      const window = state.channels[channelId]
      const waiting = state.outbox[channelId]
      return {
        ...(window && { channels: { ...state.channels, [channelId]: { ...window, items: apply(window.items) } } }),
        ...(waiting && { outbox: withCopies(state.outbox, channelId, apply(waiting)) }),
      }
    })
  }

  /** A window with unsent messages at its end. */
  function withItems(channelId: Snowflake, copies: MessageRecord[]): Pick<MessageState, 'channels'> {
    const { channels } = get()
    const window = channels[channelId]!
    return { channels: { ...channels, [channelId]: { ...window, items: [...window.items, ...copies] } } }
  }

  /** Resolves when the server has the message, and rejects when it is no longer sent. */
  function answerTo(key: string): Promise<ServerMessage> {
    let sender = senders.get(key)
    if (!sender) {
      sender = {} as Sender
      sender.answer = new Promise((resolve, reject) => Object.assign(sender!, { resolve, reject }))
      // Often nobody waits for it.
      sender.answer.catch(() => {})
      senders.set(key, sender)
    }
    return sender.answer
  }

  function takeSender(key: string): Sender | undefined {
    const sender = senders.get(key)
    senders.delete(key)
    return sender
  }

  function fail({ channelId, key }: MessageRecord, error: ApiError, friendsSince = friendshipIn(channelId)): void {
    changeCopy(channelId, key, (item) => ({ ...item, local: 'failed', errorCode: error.code, friendsSince }))
    takeSender(key)?.reject(error)
  }

  /** Returns why the message has to be sent again; nothing once it has left the queue. */
  async function post(copy: MessageRecord, isFirstTry: boolean): Promise<ApiError | undefined> {
    const { channelId, key } = copy
    const friendsSince = friendshipIn(channelId)
    try {
      const answer = await requests.createMessage(channelId, copy.draft!, copy.errorCode !== undefined)
      // Without its copy the message was taken in already, and may even have been deleted again.
      if (findCopy(channelId, key)) get().applyCreate(answer)
      else hear([answer])
    } catch (error) {
      if (!findCopy(channelId, key)) return
      const { replyTo, ...draft } = copy.draft!
      const refusal = error instanceof ApiError ? error : unreached()
      if (replyTo && refusal.code === 'UNKNOWN_MESSAGE') {
        // The message that it replies to was deleted. The text need not be lost with it.
        const alone: Partial<MessageRecord> = { type: 'DEFAULT', reference: null, draft }
        changeCopy(channelId, key, (item) => ({ ...item, ...alone }))
        return post({ ...copy, ...alone }, isFirstTry)
      }
      // In slow mode, several messages that waited for a connection wait for each other.
      if (isPassing(refusal) && !(refusal.code === 'SLOWMODE' && isFirstTry)) {
        changeCopy(channelId, key, (item) => ({ ...item, errorCode: 'NETWORK' }))
        return refusal
      }
      fail(copy, refusal, friendsSince)
    }
  }

  /** Sends what waits, until a message has to be sent again. Returns the pause that the server has asked for. */
  async function sendWaiting(channelId: Snowflake, failures: Map<string, number[]>): Promise<number> {
    // All of them, since one in front that is younger may not get through for now.
    for (const copy of unsentIn(channelId))
      if (isPending(copy) && ageOf(copy) >= RETRIED_FOR_MS) fail(copy, unreached())
    const tried = new Set<string>()
    const next = () => unsentIn(channelId).find((copy) => isPending(copy) && !tried.has(copy.key))
    for (let copy = next(); copy; copy = next()) {
      const { key, errorCode } = copy
      const isFirstTry = tried.size === 0 && !errorCode
      tried.add(key)
      // It goes out after the next sign-in.
      if (useSessionStore.getState().status === 'anonymous') return 0
      // It may have arrived although its answer never comes, or be deleted.
      const settled = answerTo(key).then(
        () => null,
        () => null,
      )
      const error = await Promise.race([post(copy, isFirstTry), settled])
      if (!error) continue
      if (isForAll(error) || useGatewayStore.getState().connection !== 'connected') return askedPause(error)
      const times = [...(failures.get(key) ?? []), Date.now()]
      failures.set(key, times)
      if (times.length < PASSED_AFTER || Date.now() - times[0]! < LONG_OUTAGE_MS) return askedPause(error)
    }
    return 0
  }

  async function runQueue(channelId: Snowflake): Promise<void> {
    const failures = new Map<string, number[]>()
    try {
      for (let tries = 1; ; tries++) {
        const written = new Promise<void>((resolve) => running.set(channelId, resolve))
        // An earlier page may have left some, which were written before.
        if (hasOthers()) await takeLeft()
        const asked = await sendWaiting(channelId, failures)
        const ages = unsentIn(channelId).filter(isPending).map(ageOf)
        if (ages.length === 0) return
        // One that is too old shows as failed, also without a connection. Clocks may have been put back.
        const untilTooOld = Math.min(RETRIED_FOR_MS - Math.max(...ages), RETRIED_FOR_MS)
        const pause = Math.min(asked || (tries === 1 ? FIRST_PAUSE_MS : untilTooOld), untilTooOld)
        const end = new Promise<void>((resolve) => setTimeout(resolve, pause))
        await Promise.race([written, end, ...(asked ? [] : [nextChance()])])
      }
    } finally {
      running.delete(channelId)
    }
  }

  /** Sends what waits in a conversation now, rather than after the pause. */
  function run(channelId: Snowflake): void {
    const endPause = running.get(channelId)
    if (endPause) endPause()
    else void runQueue(channelId)
  }

  /** An unsent message of an earlier page, which is older than what was written here. It may have arrived all the same. */
  function takeIn(copy: MessageRecord): void {
    const { channelId } = copy
    set(({ channels, outbox, withdrawn }) => {
      const window = channels[channelId]
      if (copy.deleted) return { withdrawn: { ...withdrawn, [copy.draft!.nonce]: copy } }
      if (!window || window.hasMoreAfter) {
        return { outbox: withCopies(outbox, channelId, [copy, ...(outbox[channelId] ?? [])]) }
      }
      const items = orderMessageItems([...withoutSent([copy], window.items), ...window.items])
      return { channels: { ...channels, [channelId]: { ...window, items } } }
    })
  }

  function takeBack(left: MessageRecord[]): void {
    for (const copy of left.toReversed()) takeIn(copy)
    const channelsOf = (copies: MessageRecord[]) => new Set(copies.map(({ channelId }) => channelId))
    for (const channelId of channelsOf(left.filter(isPending))) run(channelId)
    for (const channelId of channelsOf(left.filter(({ deleted }) => deleted))) {
      void requests.fetchMessages(channelId).then(hear, () => {})
    }
  }

  /** Takes notice of messages that the server has: what was withdrawn on its way may have arrived all the same. */
  function hear(messages: readonly ServerMessage[]): void {
    for (const message of messages) {
      const { id, channelId, nonce } = message
      if (!nonce) continue
      takeSender(nonce)?.resolve(message)
      if (!get().withdrawn[nonce]) continue
      const forget = () => set(({ withdrawn: { [nonce]: _, ...others } }) => ({ withdrawn: others }))
      get()
        .remove(channelId, id, { tombstone: false })
        .then(forget, (error) => {
          if (isPassing(error)) void nextChance().then(() => hear([message]))
          // The message is back in its place.
          else forget()
        })
    }
  }

  return {
    takeLeft,
    hear,

    send(message: OutgoingMessage): Promise<ServerMessage> {
      const { channelId } = message
      const copy = buildPendingMessage(message)
      const answer = answerTo(copy.key)
      ensureWindow(channelId)
      const { items, hasMoreAfter, isCurrent, failure } = get().channels[channelId]!
      if (hasMoreAfter && !items.some(isUnsent)) {
        // Waits in the outbox, from where the newest page takes it. If that does not come, it is shown here.
        set(({ outbox }) => ({ outbox: withCopies(outbox, channelId, [...(outbox[channelId] ?? []), copy]) }))
        void get()
          .loadLatest(channelId)
          .then(() => {
            const waiting = get().outbox[channelId]
            if (!waiting) return
            ensureWindow(channelId)
            set(({ outbox }) => ({ outbox: withCopies(outbox, channelId, []), ...withItems(channelId, waiting) }))
          })
      } else {
        // The page on its way, or the one that will be asked for again, would lead away from what is written here.
        const isLeaving = isJumping(channelId) || (!isCurrent && failure?.around)
        if (hasMoreAfter || isLeaving) void get().loadLatest(channelId)
        set(() => withItems(channelId, [copy]))
      }
      run(channelId)
      return answer
    },

    async retry(channelId: Snowflake, key: string): Promise<ServerMessage | null> {
      const copy = findCopy(channelId, key)
      if (copy?.local !== 'failed' || !copy.draft) return null
      const answer = answerTo(key)
      const createdAt = new Date().toISOString()
      changeCopy(channelId, key, ({ errorCode: _, ...item }) => ({ ...item, local: 'pending', createdAt }))
      run(channelId)
      return answer.catch(() => null)
    },

    discard(channelId: Snowflake, key: string): void {
      const copy = findCopy(channelId, key)
      if (!copy) return
      const { errorCode = 'NETWORK', draft } = copy
      // Unless it was refused, it may have arrived, or may still do so.
      if (draft && errorCode === 'NETWORK') {
        const { nonce } = draft
        const withdrawn = { ...tombstoneMessage(copy, null), draft: { content: '', nonce } }
        set((state) => ({ withdrawn: { ...state.withdrawn, [nonce]: withdrawn } }))
      }
      changeCopy(channelId, key, () => null)
      takeSender(key)?.reject(withdrawal())
    },

    /** For another user. */
    forget(): void {
      for (const key of [...senders.keys()]) takeSender(key)?.reject(withdrawal())
    },
  }
}

/** This runs with every change of the store. Unsent messages are always the last ones of their window. */
function allUnsent({ channels, outbox, withdrawn }: MessageState): MessageRecord[] {
  const unsent = [...Object.values(outbox).flat(), ...Object.values(withdrawn)]
  for (const { items } of Object.values(channels)) if (items.at(-1)?.local) unsent.push(...items.filter(isUnsent))
  return unsent
}

/** Puts the copies that wait for a channel in place; a channel without any is left out. */
export function withCopies(outbox: Copies, channelId: Snowflake, copies: MessageRecord[]): Copies {
  if (copies.length > 0) return { ...outbox, [channelId]: copies }
  if (!outbox[channelId]) return outbox
  const { [channelId]: _, ...others } = outbox
  return others
}
