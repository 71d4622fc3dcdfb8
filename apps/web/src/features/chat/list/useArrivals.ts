import type { MessageRecord, Snowflake } from '@kelva/contract/records'
import { useEffect, useRef, useState } from 'react'
import { countArrivals } from './messageRows'

/** How many messages of others have arrived while the reader looks at older ones. */
export function useArrivals(messages: readonly MessageRecord[], atBottom: boolean, meId: Snowflake | null): number {
  const [count, setCount] = useState(0)
  const lastId = messages.findLast((message) => !message.local)?.id ?? null
  const seenId = useRef(lastId)
  // biome-ignore lint/correctness/useExhaustiveDependencies: counted when another message is the last one
  useEffect(() => {
    const arrived = countArrivals(messages, seenId.current, meId)
    seenId.current = lastId
    setCount((before) => (atBottom ? 0 : before + arrived))
  }, [lastId, atBottom])
  return count
}
