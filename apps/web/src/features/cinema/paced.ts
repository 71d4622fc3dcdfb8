/** Keeps what follows quickly from asking the server more often than it should. */
export interface Paced<Value> {
  /** Passes the value on at once, or else as soon as it is time. Of what comes meanwhile only the last counts. */
  send: (value: Value) => void
  stop: () => void
}

export function createPaced<Value>(send: (value: Value) => void, paceMs: number): Paced<Value> {
  let timer: ReturnType<typeof setTimeout> | undefined
  let waiting: { value: Value } | null = null

  function rest() {
    timer = undefined
    if (waiting) go(waiting.value)
  }
  function go(value: Value) {
    waiting = null
    send(value)
    timer = setTimeout(rest, paceMs)
  }

  return {
    send: (value) => {
      if (timer === undefined) go(value)
      else waiting = { value }
    },
    stop: () => {
      clearTimeout(timer)
      timer = undefined
      waiting = null
    },
  }
}
