import { useRef, useState } from 'react'
import { useArenaErrorToast } from './useArenaErrorToast'

/** Runs what a button asks of the server, once at a time, and says so when it fails. */
export function useArenaAction() {
  const showError = useArenaErrorToast()
  const [isBusy, setIsBusy] = useState(false)
  // The state arrives with the next render, which is too late for a double click.
  const running = useRef(false)

  /** `after` follows in either case, and the button waits for it. */
  async function run(send: () => Promise<unknown>, after?: () => Promise<unknown>): Promise<void> {
    if (running.current) return
    running.current = true
    setIsBusy(true)
    try {
      await send()
    } catch (error) {
      showError(error)
    }
    try {
      await after?.()
    } finally {
      running.current = false
      setIsBusy(false)
    }
  }
  return { isBusy, run }
}
