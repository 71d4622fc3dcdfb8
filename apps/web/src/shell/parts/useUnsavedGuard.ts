import { useEffect, useState } from 'react'
import { nudgeUnsaved, useDirtyFlag, useDirtyStore, useLeaveGuard } from './unsaved'

const SHAKE_MS = 650

/** True for a moment after every refused attempt to leave, for pages that draw their unsaved bar themselves. */
export function useShaking(): boolean {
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
  return shaking
}

/** The guard for such a page. `shake` is for its own links to other pages. */
export function useUnsavedGuard(dirty: boolean): { shaking: boolean; shake: () => void } {
  useDirtyFlag(dirty)
  useLeaveGuard()
  return { shaking: useShaking(), shake: nudgeUnsaved }
}
