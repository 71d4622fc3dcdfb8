import { useEffect, useState } from 'react'
import { isContentBusy } from '../core/frame/shellContent'
import { queryClient } from '../core/server/queryClient'

const CHECK_MS = 120
const QUIET_CHECKS = 2
/** A request that never ends must not keep the rest of the application away. */
const PATIENCE_MS = 6000

/** Becomes true once the first page is shown and no request is running, and stays true. */
export function useSettled(enabled: boolean): boolean {
  const [isSettled, setIsSettled] = useState(false)

  useEffect(() => {
    if (!enabled || isSettled) return
    let quietChecks = 0
    let frame = 0
    let paint: ReturnType<typeof setTimeout> | undefined

    const stopChecks = () => {
      clearInterval(check)
      clearTimeout(patience)
    }
    const settle = () => {
      stopChecks()
      // Lets the browser paint the page before more code arrives.
      frame = requestAnimationFrame(() => {
        paint = setTimeout(() => setIsSettled(true))
      })
    }
    const check = setInterval(() => {
      quietChecks = isContentBusy() || queryClient.isFetching() > 0 ? 0 : quietChecks + 1
      if (quietChecks === QUIET_CHECKS) settle()
    }, CHECK_MS)
    const patience = setTimeout(settle, PATIENCE_MS)

    return () => {
      stopChecks()
      cancelAnimationFrame(frame)
      clearTimeout(paint)
    }
  }, [enabled, isSettled])

  return isSettled
}
