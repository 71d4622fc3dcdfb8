/*
 * Reports idleness through a single timeout, which each call of `wake` restarts.
 */
import { useCallback, useEffect, useRef, useState } from 'react'

const IDLE_MS = 3000

/** Whether nobody has moved for a while; `wake` restarts the wait. */
export function useIdle(delayMs: number = IDLE_MS): { idle: boolean; wake: () => void } {
  const [idle, setIdle] = useState(false)
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  const wake = useCallback(() => {
    setIdle(false)
    clearTimeout(timer.current)
    // The third argument is handed to `setIdle` when the time is over.
    timer.current = setTimeout(setIdle, delayMs, true)
  }, [delayMs])
  useEffect(() => {
    // Starts the first wait without any movement, and a new one when the delay changes.
    wake()
    return () => clearTimeout(timer.current)
  }, [wake])
  return { idle, wake }
}
