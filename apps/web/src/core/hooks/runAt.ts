/** For things that end without an event, such as a poll, a mute or a timeout. */
import { useEffect, useReducer } from 'react'

/** The longest delay that timers know. */
const MAX_DELAY_MS = 2 ** 31 - 1

/**
 * Runs `callback` at that moment, in ms since 1970, or at once when it has passed. Returns its cancellation. The clock
 * may be changed meanwhile, so it is checked again after the longest wait.
 */
export function runAt(
  moment: number,
  callback: () => void,
  now: () => number = Date.now,
  longestWaitMs = MAX_DELAY_MS,
): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined
  const wait = () => {
    const left = moment - now()
    if (left > 0) timer = setTimeout(wait, Math.min(left, longestWaitMs))
    else callback()
  }
  wait()
  return () => clearTimeout(timer)
}

/** Renders the component again at that moment, also when it passes during a rendering. */
export function useRedrawAt(moment: number | null): void {
  const [, redraw] = useReducer((count: number) => count + 1, 0)
  const ahead = moment !== null && moment > Date.now() ? moment : null
  useEffect(() => (ahead === null ? undefined : runAt(ahead, redraw)), [ahead])
}
