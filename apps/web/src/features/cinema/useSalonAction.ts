import { useToast } from '@kelva/ui'
import { useRef, useState } from 'react'
import { salonErrorText } from './salonErrorText'

const TOAST_ID = 'cinema-action'

/** Runs what a button asks of the server, once at a time, and says so when it fails. */
export function useSalonAction(failureText: string) {
  const { toast, dismiss } = useToast()
  const [isBusy, setIsBusy] = useState(false)
  // The state arrives with the next render, which is too late for a double click.
  const running = useRef(false)

  async function run(send: () => Promise<unknown>): Promise<void> {
    if (running.current) return
    running.current = true
    // It may lie over what is pressed again.
    dismiss(TOAST_ID)
    setIsBusy(true)
    try {
      await send()
    } catch (error) {
      toast({ id: TOAST_ID, tone: 'error', title: salonErrorText(error, failureText) })
    } finally {
      running.current = false
      setIsBusy(false)
    }
  }
  return { isBusy, run }
}
