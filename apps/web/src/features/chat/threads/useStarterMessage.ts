/*
 * Follows the message store while it holds the message, and otherwise keeps one fetched copy in
 * local state, tagged with its id.
 */
import type { ServerMessage, Snowflake } from '@kelva/contract/records'
import { useEffect, useState } from 'react'
import { useMessageStore } from '../messages/messageStore'
import { fetchMessage } from './api'

type StarterMessage = Omit<ServerMessage, 'mentionedUserIds'>

/** A message of another channel: from the loaded messages, else from the server; null when it cannot be loaded. */
export function useStarterMessage(channelId: Snowflake, messageId: Snowflake): StarterMessage | 'loading' | null {
  const held = useMessageStore((state) => state.channels[channelId]?.items.find((item) => item.id === messageId))
  const [fetched, setFetched] = useState<{ id: Snowflake; message: StarterMessage | null } | null>(null)
  const isHeld = held !== undefined
  useEffect(() => {
    if (isHeld) return
    const request = new AbortController()
    fetchMessage(channelId, messageId, request.signal).then(
      (message) => setFetched({ id: messageId, message }),
      () => !request.signal.aborted && setFetched({ id: messageId, message: null }),
    )
    // Runs when the ids change or the store gains the message. The aborted request's rejection is
    // ignored, so it never shows as null.
    return () => request.abort()
  }, [channelId, messageId, isHeld])
  if (held) return held
  // A copy fetched for an earlier id counts as still loading.
  return fetched?.id === messageId ? fetched.message : 'loading'
}
