/** For what a salon shows at certain times. All times are the server's, in ms, since clocks of devices may be wrong. */
import { useEffect, useReducer, useState } from 'react'
import { runAt } from '../../core/hooks/runAt'
import { cinemaClock } from './clock'

const COUNT_INTERVAL_MS = 200
/** The estimate of the server's clock may improve meanwhile, and a device may have been asleep. */
const LONGEST_WAIT_MS = 30_000

const serverNow = () => cinemaClock.serverNow()

/** Whether the server's clock has reached the moment; renders again when it does. */
export function useHasPassed(moment: number | null): boolean {
  const [, redraw] = useReducer((count: number) => count + 1, 0)
  const ahead = moment !== null && moment > serverNow() ? moment : null
  useEffect(() => (ahead === null ? undefined : runAt(ahead, redraw, serverNow, LONGEST_WAIT_MS)), [ahead])
  return moment !== null && ahead === null
}

const secondsUntil = (moment: number) => Math.max(0, Math.ceil((moment - serverNow()) / 1000))

/** Whole seconds until the moment, and 0 from then on; null without one. */
export function useSecondsUntil(moment: number | null): number | null {
  const [, setShown] = useState<number | null>(null)
  useEffect(() => {
    if (moment === null) return
    const timer = setInterval(() => setShown(secondsUntil(moment)), COUNT_INTERVAL_MS)
    return () => clearInterval(timer)
  }, [moment])
  return moment === null ? null : secondsUntil(moment)
}
