import { useToast } from '@kelva/ui'
import { useRef, useState } from 'react'
import { useApiErrorText } from '../../../core/server/errorTexts'

/** Runs one action of an event's panel at a time, and says how it went. */
export function useEventAction<Name extends string>() {
  const { toast } = useToast()
  const errorText = useApiErrorText()
  const [running, setRunning] = useState<Name | null>(null)
  // The state arrives with the next render, which is too late for a double click.
  const isRunning = useRef(false)

  async function run(name: Name, act: () => Promise<unknown>, done?: string) {
    if (isRunning.current) return
    isRunning.current = true
    setRunning(name)
    try {
      await act()
      if (done) toast({ id: `ev-${name}`, tone: 'success', title: done })
    } catch (error) {
      toast({ tone: 'error', title: errorText(error) })
    } finally {
      isRunning.current = false
      setRunning(null)
    }
  }
  return { running, run }
}
