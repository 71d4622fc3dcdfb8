import type { Snowflake } from '@kelva/contract/records'
import { useEffect, useRef, useState } from 'react'
import { ackMessage, forgetAck } from '../../../core/messages/acks'

const READING_MS = 500

/**
 * Marks a conversation read while its newest message, `newestId`, is being looked at; null while it is not. Leaving the
 * conversation counts as having read it.
 */
export function useAcknowledgement(channelId: Snowflake, newestId: Snowflake | null): void {
  const attention = useAttention()
  // biome-ignore lint/correctness/useExhaustiveDependencies: looking again restarts the wait
  useEffect(() => {
    if (!newestId) return
    const timer = setTimeout(() => {
      if (document.visibilityState === 'visible' && document.hasFocus()) void ackMessage(channelId, newestId)
    }, READING_MS)
    return () => clearTimeout(timer)
  }, [channelId, newestId, attention])

  const latest = useRef(newestId)
  useEffect(() => {
    latest.current = newestId
  })
  useEffect(
    () => () => {
      if (latest.current) void ackMessage(channelId, latest.current)
      // The next visit may have to repeat this one, after the message was marked unread elsewhere.
      forgetAck(channelId)
    },
    [channelId],
  )
}

/** Changes whenever the window gains or loses the user's attention. */
function useAttention(): number {
  const [changes, setChanges] = useState(0)
  useEffect(() => {
    const change = () => setChanges((count) => count + 1)
    window.addEventListener('focus', change)
    window.addEventListener('blur', change)
    document.addEventListener('visibilitychange', change)
    return () => {
      window.removeEventListener('focus', change)
      window.removeEventListener('blur', change)
      document.removeEventListener('visibilitychange', change)
    }
  }, [])
  return changes
}
