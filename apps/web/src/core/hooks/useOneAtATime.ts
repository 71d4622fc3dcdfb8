import { useRef, useState } from 'react'

/** Runs one piece of work at a time. Calls in between, as by a double click, do nothing and return undefined. */
export function useOneAtATime() {
  const [isBusy, setIsBusy] = useState(false)
  // The state arrives with the next render, which is too late for a double click.
  const running = useRef(false)

  async function run<Result>(work: () => Promise<Result>): Promise<Result | undefined> {
    if (running.current) return undefined
    running.current = true
    setIsBusy(true)
    try {
      return await work()
    } finally {
      running.current = false
      setIsBusy(false)
    }
  }
  return { isBusy, run }
}
