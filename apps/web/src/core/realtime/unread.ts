import type { ReadState, Snowflake } from '@kelva/contract/records'
import { compareIdStrings } from '@kelva/contract/snowflake'

export interface UnreadState {
  unread: boolean
  mentions: number
}

/** Whether a channel's last message is newer than what was read of it. */
export function hasUnread(
  lastMessageId: Snowflake | null | undefined,
  readState: ReadState | null | undefined,
): boolean {
  return !!lastMessageId && compareIdStrings(lastMessageId, readState?.lastReadMessageId ?? '0') > 0
}

/** Unread state of several channels. A muted channel is never unread, but its mentions count. */
export function sumChannelUnread(
  channels: Iterable<{
    id: Snowflake
    visible: boolean
    muted: boolean
    lastMessageId: Snowflake | null | undefined
  }>,
  readStates: Readonly<Record<Snowflake, ReadState>>,
): UnreadState {
  let unread = false
  let mentions = 0
  for (const channel of channels) {
    if (!channel.visible) continue
    const readState = readStates[channel.id]
    mentions += readState?.mentionCount ?? 0
    unread ||= !channel.muted && hasUnread(channel.lastMessageId, readState)
  }
  return { unread, mentions }
}
