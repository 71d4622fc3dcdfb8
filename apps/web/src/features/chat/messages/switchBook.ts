interface OpenSwitch {
  /** What the server is known to hold. */
  known: boolean
  writes: number
  running: number
}

/**
 * Keeps, for switches whose change is shown before the server has answered, what the server holds. When a request fails,
 * its effect is taken back only if nothing else was written since and the gateway has not announced it: an answer that
 * got lost on the way does not mean that nothing happened.
 */
export function createSwitchBook() {
  const open = new Map<string, OpenSwitch>()

  return {
    async write(
      key: string,
      value: boolean,
      request: () => Promise<unknown>,
      takeBack: (error: unknown) => void,
    ): Promise<void> {
      const entry = open.get(key) ?? { known: !value, writes: 0, running: 0 }
      open.set(key, entry)
      const write = ++entry.writes
      entry.running += 1
      try {
        await request()
        entry.known = value
      } catch (error) {
        if (write === entry.writes && entry.known !== value) takeBack(error)
        throw error
      } finally {
        entry.running -= 1
        if (entry.running === 0) open.delete(key)
      }
    },

    /** The gateway says what the server holds now. */
    hear(key: string, value: boolean): void {
      const entry = open.get(key)
      if (entry) entry.known = value
    },
  }
}
