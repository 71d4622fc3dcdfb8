const QUIET_MS = 1500
const LONGEST_MS = 3000

export interface Burst {
  touch: () => void
  /** Gives the run up; tells whether one was due. */
  cancel: () => boolean
}

/** Answers a burst of touches with one run, once it is quiet again and never later than three seconds after the first. */
export function createBurst(run: () => void): Burst {
  let timer: ReturnType<typeof setTimeout> | undefined
  let since: number | null = null
  return {
    touch() {
      const now = Date.now()
      since ??= now
      clearTimeout(timer)
      const end = () => {
        since = null
        run()
      }
      timer = setTimeout(end, Math.max(0, Math.min(QUIET_MS, since + LONGEST_MS - now)))
    },
    cancel() {
      clearTimeout(timer)
      const wasDue = since !== null
      since = null
      return wasDue
    },
  }
}
