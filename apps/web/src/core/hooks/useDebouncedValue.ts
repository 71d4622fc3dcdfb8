import { useEffect, useState } from 'react'

const DELAY_MS = 300

/** The value as it was once it has not changed for a while. */
export function useDebouncedValue<T>(value: T, delayMs = DELAY_MS): T {
  const [settled, setSettled] = useState(value)
  useEffect(() => {
    const timer = setTimeout(setSettled, delayMs, () => value)
    return () => clearTimeout(timer)
  }, [value, delayMs])
  return settled
}
