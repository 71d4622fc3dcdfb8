import { isUnanswered } from './attempts'

interface OpenWrites<Value> {
  /** The value that the server is known to have. */
  known: Value
  writes: number
  running: number
  /** The last write whose answer has come. */
  answered: number
  /** How often the gateway has reported the value. */
  told: number
}

/**
 * For values whose change is shown before the server has answered. The book keeps the server's values, so events that
 * report one must call `hear`. When a request fails, `takeBack` is called only if nothing newer was written and no
 * event has confirmed the change. If one has, only the answer was lost, and the request did not fail.
 */
export function createWriteBook<Value>(isSame: (one: Value, other: Value) => boolean = Object.is) {
  const open = new Map<string, OpenWrites<Value>>()

  return {
    async write(
      key: string,
      { from, to }: { from: Value; to: Value },
      request: () => Promise<unknown>,
      takeBack: (error: unknown, known: Value) => void,
    ): Promise<void> {
      const entry = open.get(key) ?? { known: from, writes: 0, running: 0, answered: 0, told: 0 }
      open.set(key, entry)
      const write = ++entry.writes
      const { told } = entry
      entry.running += 1
      try {
        await request()
        // The gateway tells changes in their order; answers may be older than what it has told since.
        if (entry.told === told && write > entry.answered) entry.known = to
        entry.answered = Math.max(entry.answered, write)
      } catch (error) {
        const isStored = isSame(entry.known, to)
        if (write === entry.writes && !isStored) takeBack(error, entry.known)
        if (!isStored || entry.told === told || !isUnanswered(error)) throw error
      } finally {
        entry.running -= 1
        if (entry.running === 0) open.delete(key)
      }
    },

    /** The gateway says what the server holds now. */
    hear(key: string, value: Value): void {
      const entry = open.get(key)
      if (!entry) return
      entry.known = value
      entry.told += 1
    },
  }
}
