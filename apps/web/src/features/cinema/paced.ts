/** Limits how often quick successive values reach the server. */
export interface Paced<Value> {
  /** Sends the value at once, or as soon as the pause is over. Of values that come meanwhile only the last is sent. */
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
