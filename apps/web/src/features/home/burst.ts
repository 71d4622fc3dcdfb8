const QUIET_MS = 1500
const LONGEST_MS = 3000

export interface Burst {
  touch: () => void
  /** Cancels the run; returns whether one was due. */
  cancel: () => boolean
}

/** Groups quick calls of `touch` into one run: after a pause, but at most three seconds after the first call. */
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
