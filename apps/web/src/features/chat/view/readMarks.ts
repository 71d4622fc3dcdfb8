import type { Snowflake, Thread } from '@kelva/contract/records'
import { compareIdStrings } from '@kelva/contract/snowflake'
import { useCallback, useEffect, useLayoutEffect, useRef } from 'react'
import { useAfterReady } from '../../../core/gateway/useReady'
import { ackMessage } from '../../../core/messages/acks'
import { type GatewayState, useGatewayStore } from '../../../core/realtime/store'
import { hasUnread } from '../../../core/realtime/unread'
import { useMessageStore } from '../messages/messageStore'

/** The last message read when a view opens, "0" when none was; null when nothing is unread. */
export function unreadMarker(
  { channels, privateChannels, readStates }: GatewayState,
  channelId: Snowflake,
  thread: Thread | null,
): Snowflake | null {
  const channel = channels[channelId] ?? privateChannels[channelId] ?? thread
  const readState = readStates[channelId]
  return hasUnread(channel?.lastMessageId, readState) ? (readState?.lastReadMessageId ?? '0') : null
}

/**
 * Messages that arrived while the window was in the background or the session was interrupted are unknown to a view
 * opened before. `onMissed` gets the last message read before them.
 */
export function useMissedMarker(
  channelId: Snowflake,
  thread: Thread | null,
  onMissed: (marker: Snowflake) => void,
): void {
  const look = useRef(() => {})
  useLayoutEffect(() => {
    look.current = () => {
      const marker = unreadMarker(useGatewayStore.getState(), channelId, thread)
      if (marker !== null) onMissed(marker)
    }
  })
  useAfterReady(() => look.current())
  useEffect(() => {
    // This runs before the messages in view are marked as read.
    const comeBack = () => document.visibilityState === 'visible' && look.current()
    window.addEventListener('focus', comeBack)
    document.addEventListener('visibilitychange', comeBack)
    return () => {
      window.removeEventListener('focus', comeBack)
      document.removeEventListener('visibilitychange', comeBack)
    }
  }, [])
}

/** Marks a conversation as read up to its newest message, whichever messages are shown. */
export function useMarkRead(channelId: Snowflake, thread: Thread | null, onMarked: () => void): () => void {
  const lastOfThread = thread?.lastMessageId
  const markRead = useCallback(() => {
    const { channels, privateChannels } = useGatewayStore.getState()
    const newest = [
      useMessageStore.getState().channels[channelId]?.items.findLast((item) => !item.local)?.id,
      (channels[channelId] ?? privateChannels[channelId])?.lastMessageId,
      lastOfThread,
    ]
      .filter((id) => typeof id === 'string')
      .sort(compareIdStrings)
      .at(-1)
    onMarked()
    if (newest) void ackMessage(channelId, newest, true)
  }, [channelId, lastOfThread, onMarked])

  // The shell's Escape key marks the open channel this way.
  useEffect(() => {
    const onRequest = (event: Event) => {
      if ((event as CustomEvent<{ channelId?: Snowflake }>).detail?.channelId === channelId) markRead()
    }
    window.addEventListener('kelva:mark-channel-read', onRequest)
    return () => window.removeEventListener('kelva:mark-channel-read', onRequest)
  }, [channelId, markRead])
  return markRead
}
