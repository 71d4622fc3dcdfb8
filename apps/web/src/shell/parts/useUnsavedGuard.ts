import { useEffect, useState } from 'react'
import { nudgeUnsaved, useDirtyFlag, useDirtyStore, useLeaveGuard } from './unsaved'

const SHAKE_MS = 650

/**
 * The guard for a page that draws its unsaved bar itself. `shaking` is true for a moment after every refused attempt;
 * `shake` is for the page's own ways out.
 */
export function useUnsavedGuard(dirty: boolean): { shaking: boolean; shake: () => void } {
  useDirtyFlag(dirty)
  useLeaveGuard()
  const alert = useDirtyStore((state) => state.alert)
  const [shaking, setShaking] = useState(false)
  useEffect(() => {
    if (alert === 0) return
    setShaking(true)
    const timer = setTimeout(setShaking, SHAKE_MS, false)
    return () => {
      clearTimeout(timer)
      setShaking(false)
    }
  }, [alert])
  return { shaking, shake: nudgeUnsaved }
}
