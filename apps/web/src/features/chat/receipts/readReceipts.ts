/** The last message that the others have read in a direct or group conversation. */

import type { MessageRecord, ReadReceipt, Snowflake } from '@kelva/contract/records'
import { compareIdStrings } from '@kelva/contract/snowflake'
import { create } from 'zustand'
import { onAccountChange } from '../../../core/account/accountReset'
import { onEvents } from '../../../core/gateway/gateway'
import { api, path } from '../../../core/server/api'
import { isSystemMessage } from '../list/messageRows'

/** By user: the last message each has read. */
export type ReadPositions = Readonly<Record<Snowflake, Snowflake>>

interface ConversationReceipts {
  enabled: boolean
  byUser: ReadPositions
}

interface ReadReceipts {
  channelId: Snowflake
  enabled: boolean
  receipts: Omit<ReadReceipt, 'channelId'>[]
}

interface ReadReceiptState {
  /** A conversation is missing until its receipts were loaded. */
  channels: Readonly<Record<Snowflake, ConversationReceipts>>
  set: (receipts: ReadReceipts) => void
  apply: (receipt: ReadReceipt) => void
}

export const useReadReceiptStore = create<ReadReceiptState>()((set) => ({
  channels: {},
  set: ({ channelId, enabled, receipts }) =>
    set(({ channels }) => {
      const byUser = Object.fromEntries(receipts.map((receipt) => [receipt.userId, receipt.lastReadMessageId]))
      return { channels: { ...channels, [channelId]: { enabled, byUser } } }
    }),
  apply: ({ channelId, userId, lastReadMessageId }) =>
    set((state) => {
      const known = state.channels[channelId]
      if (!known?.enabled || compareIdStrings(known.byUser[userId] ?? '0', lastReadMessageId) >= 0) return state
      const byUser = { ...known.byUser, [userId]: lastReadMessageId }
      return { channels: { ...state.channels, [channelId]: { ...known, byUser } } }
    }),
}))

let installed = false

function installReceiptSync(): void {
  if (installed) return
  installed = true
  onEvents({ CHANNEL_READ_RECEIPT: (receipt) => useReadReceiptStore.getState().apply(receipt) })
  onAccountChange(() => useReadReceiptStore.setState({ channels: {} }))
}

/** Never fails: without an answer the conversation shows what is known. */
export async function loadReadReceipts(channelId: Snowflake): Promise<void> {
  installReceiptSync()
  try {
    useReadReceiptStore.getState().set(await api.get<ReadReceipts>(path`/channels/${channelId}/read-receipts`))
  } catch {
    // Receipts are an extra; the next visit asks again.
  }
}

/** The own message that shows its readers: the newest that was read, unless somebody has answered since. */
export function receiptPlacement(
  messages: readonly MessageRecord[],
  meId: Snowflake | null,
  byUser: ReadPositions,
): { messageId: Snowflake; readers: Snowflake[] } | null {
  const others = Object.keys(byUser).filter((id) => id !== meId)
  if (!meId || others.length === 0) return null
  for (let index = messages.length - 1; index >= 0; index--) {
    const message = messages[index]!
    if (message.local || isSystemMessage(message)) continue
    if (message.author?.id !== meId) return null
    const readers = others.filter((id) => compareIdStrings(byUser[id]!, message.id) >= 0)
    if (readers.length > 0) return { messageId: message.id, readers }
  }
  return null
}
