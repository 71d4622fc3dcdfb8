/**
 * This page's knowledge of the user's saved messages. It is not filled from the server's list: it learns from what is
 * saved here and from events, and beyond that a message's own `saved` mark counts.
 */

import type { SavedMessageUpdate, Snowflake } from '@kelva/contract/records'
import { create } from 'zustand'
import { onAccountChange } from '../../../core/account/accountReset'
import { onEvents } from '../../../core/gateway/gateway'
import { queryClient } from '../../../core/server/queryClient'
import { refreshListsWith, refreshSavedLists } from '../inbox/inboxRows'
import { type SavedEntry, saveMessage, unsaveMessage } from './api'

type ById<Value> = Readonly<Record<Snowflake, Value>>

interface SavedMessagesStore {
  /** The messages known to be saved. */
  ids: ById<SavedEntry>
  /** The last state learned of each message. */
  known: ById<boolean>
  apply(update: SavedMessageUpdate): void
  /** `hint` is the message's own mark from when it was loaded. */
  isSaved(messageId: Snowflake, hint?: boolean): boolean
  reset(): void
}

const EMPTY = { ids: {}, known: {} }

/** The record with the value under the key, or without the key when there is no value. */
function withValue<Value>(record: ById<Value>, key: Snowflake, value: Value | undefined): ById<Value> {
  const { [key]: _, ...others } = record
  return value === undefined ? others : { ...others, [key]: value }
}

export const useSavedMessagesStore = create<SavedMessagesStore>()((set, get) => ({
  ...EMPTY,
  apply({ messageId, saved, note, savedAt }) {
    const entry = saved ? { note, savedAt: savedAt ?? new Date().toISOString() } : undefined
    set(({ ids, known }) => ({
      ids: withValue(ids, messageId, entry),
      known: withValue(known, messageId, saved),
    }))
  },
  isSaved: (messageId, hint = false) => get().known[messageId] ?? (hint || messageId in get().ids),
  reset: () => set(EMPTY),
}))

/** Counts the changes of each message, from here and from events, so that an older answer undoes none of them. */
const changes = new Map<Snowflake, number>()

function countChange(messageId: Snowflake): number {
  const count = (changes.get(messageId) ?? 0) + 1
  changes.set(messageId, count)
  return count
}

/** Saves a message or gives it up, here at once; a failure takes that back and rejects. Without a note the old one stays. */
export async function setSaved(
  messageId: Snowflake,
  channelId: Snowflake,
  saved: boolean,
  note?: string | null,
): Promise<void> {
  const { ids, known, apply } = useSavedMessagesStore.getState()
  const [entry, state] = [ids[messageId], known[messageId]]
  const change = countChange(messageId)
  const isLatest = () => changes.get(messageId) === change
  const update = { messageId, channelId, saved }
  try {
    if (saved) {
      apply({ ...update, note: note === undefined ? (entry?.note ?? null) : note, savedAt: entry?.savedAt ?? null })
      const stored = await saveMessage(messageId, note)
      if (isLatest()) apply({ ...update, ...stored })
    } else {
      apply({ ...update, note: null, savedAt: null })
      await unsaveMessage(messageId)
    }
  } catch (error) {
    if (isLatest()) {
      // What was unknown before is unknown again.
      useSavedMessagesStore.setState((now) => ({
        ids: withValue(now.ids, messageId, entry),
        known: withValue(now.known, messageId, state),
      }))
    }
    throw error
  }
}

onEvents({
  SAVED_MESSAGE_UPDATE(update) {
    countChange(update.messageId)
    useSavedMessagesStore.getState().apply(update)
    void refreshSavedLists(queryClient)
  },
  MESSAGE_UPDATE: ({ id }) => refreshListsWith(queryClient, [id]),
  MESSAGE_DELETE: ({ id }) => refreshListsWith(queryClient, [id]),
  MESSAGE_DELETE_BULK: ({ ids }) => refreshListsWith(queryClient, ids),
  USER_UPDATE: ({ id }) => refreshListsWith(queryClient, [id]),
  // No event reports what happened since the last session ended.
  READY: () => void refreshSavedLists(queryClient),
})

onAccountChange(() => {
  changes.clear()
  useSavedMessagesStore.getState().reset()
})
