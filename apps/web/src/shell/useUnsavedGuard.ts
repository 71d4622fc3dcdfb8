import { useCallback, useEffect, useState } from 'react'
import { useBlocker } from 'react-router'

const SHAKE_MS = 650

/**
 * Keeps a page with unsaved edits from being left by accident. `shaking` is true for a moment after every refused
 * attempt; `shake` is for the page's own ways out.
 */
export function useUnsavedGuard(dirty: boolean): { shaking: boolean; shake: () => void } {
  const [attempts, setAttempts] = useState(0)
  const shake = useCallback(() => setAttempts((count) => count + 1), [])

  const blocker = useBlocker(
    ({ currentLocation, nextLocation }) => dirty && nextLocation.pathname !== currentLocation.pathname,
  )
  useEffect(() => {
    if (blocker.state !== 'blocked') return
    blocker.reset()
    shake()
  }, [blocker, shake])

  useEffect(() => {
    if (attempts === 0) return
    const timer = setTimeout(setAttempts, SHAKE_MS, 0)
    return () => clearTimeout(timer)
  }, [attempts])

  useEffect(() => {
    if (!dirty) return
    const askFirst = (event: BeforeUnloadEvent) => event.preventDefault()
    window.addEventListener('beforeunload', askFirst)
    return () => window.removeEventListener('beforeunload', askFirst)
  }, [dirty])

  return { shaking: attempts > 0, shake }
}
