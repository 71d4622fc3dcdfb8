import { useEffect, useState } from 'react'
import { api, path } from '../../../core/api'
import type { ServerMessage, Snowflake } from '../../../core/records'
import { useMessageStore } from '../../chat'

const NEIGHBOURS = 3

type StarterMessage = Omit<ServerMessage, 'mentionedUserIds'>

/** A message of another channel: from its window when it is there, else fetched; null when it cannot be had. */
export function useStarterMessage(channelId: Snowflake, messageId: Snowflake): StarterMessage | 'loading' | null {
  const held = useMessageStore((state) => state.channels[channelId]?.items.find((item) => item.id === messageId))
  const [fetched, setFetched] = useState<{ id: Snowflake; message: StarterMessage | null } | null>(null)
  const isHeld = held !== undefined
  useEffect(() => {
    if (isHeld) return
    const request = new AbortController()
    const query = { around: messageId, limit: NEIGHBOURS }
    api.get<ServerMessage[]>(path`/channels/${channelId}/messages`, { query, signal: request.signal }).then(
      (messages) => setFetched({ id: messageId, message: messages.find(({ id }) => id === messageId) ?? null }),
      () => !request.signal.aborted && setFetched({ id: messageId, message: null }),
    )
    return () => request.abort()
  }, [channelId, messageId, isHeld])
  if (held) return held
  return fetched?.id === messageId ? fetched.message : 'loading'
}
