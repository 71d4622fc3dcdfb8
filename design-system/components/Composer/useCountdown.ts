import { useEffect, useState } from 'react'

const TICK_MS = 250

/** Whole seconds until an instant, kept current; 0 without one and after it. */
export function useCountdown(endsAt: number | Date | null | undefined): number {
  const end = endsAt == null ? null : Number(endsAt)
  // Renders the component only when the number changes; the number itself is read again at every rendering.
  const [, setShown] = useState(0)
  useEffect(() => {
    if (end === null) return
    setShown(secondsUntil(end))
    const timer = setInterval(() => {
      const left = secondsUntil(end)
      setShown(left)
      if (left === 0) clearInterval(timer)
    }, TICK_MS)
    return () => clearInterval(timer)
  }, [end])
  return end === null ? 0 : secondsUntil(end)
}

function secondsUntil(end: number): number {
  return Math.max(0, Math.ceil((end - Date.now()) / 1000))
}
