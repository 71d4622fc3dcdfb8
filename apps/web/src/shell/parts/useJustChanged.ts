import { useLayoutEffect, useRef } from 'react'

/** Nobody reads faster than this. */
const UNREAD_MS = 500

/**
 * Whether a value has changed so recently that a press was meant for what was shown before, as with a double click. The
 * value that the component begins with does not count as changed.
 */
export function useJustChanged(value: unknown): () => boolean {
  const shown = useRef({ value, since: Number.NEGATIVE_INFINITY })
  useLayoutEffect(() => {
    if (shown.current.value !== value) shown.current = { value, since: Date.now() }
  }, [value])
  return () => Date.now() - shown.current.since <= UNREAD_MS
}
