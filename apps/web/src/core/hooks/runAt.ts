/** For what ends by time alone: no event tells that a poll, a mute or a timeout is over. */
import { useEffect, useReducer } from 'react'

/** The longest delay that timers know. */
const MAX_DELAY_MS = 2 ** 31 - 1

/** Runs `callback` at that moment, in ms since 1970, or at once when it has passed. Returns its cancellation. */
export function runAt(moment: number, callback: () => void): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined
  const wait = () => {
    const left = moment - Date.now()
    if (left > 0) timer = setTimeout(wait, Math.min(left, MAX_DELAY_MS))
    else callback()
  }
  wait()
  return () => clearTimeout(timer)
}

/** Draws the component again at that moment, which lies in the future. */
export function useRedrawAt(moment: number | null): void {
  const [, redraw] = useReducer((count: number) => count + 1, 0)
  useEffect(() => (moment !== null && moment > Date.now() ? runAt(moment, redraw) : undefined), [moment])
}
