/** Passes on where the film is to go, without asking the server more often than it answers. */

/** Two commands a second are taken. */
const PACE_MS = 600

export interface PacedSeek {
  /** Goes out at once, or else as soon as the server takes it. Of what comes meanwhile only the last counts. */
  to: (positionMs: number) => void
  stop: () => void
}

export function createPacedSeek(send: (positionMs: number) => void): PacedSeek {
  let timer: ReturnType<typeof setTimeout> | undefined
  let waiting: number | null = null

  function rest() {
    timer = undefined
    if (waiting !== null) go(waiting)
  }
  function go(positionMs: number) {
    waiting = null
    send(positionMs)
    timer = setTimeout(rest, PACE_MS)
  }

  return {
    to: (positionMs) => {
      if (timer === undefined) go(positionMs)
      else waiting = positionMs
    },
    stop: () => {
      clearTimeout(timer)
      timer = undefined
      waiting = null
    },
  }
}
