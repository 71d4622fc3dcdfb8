/*
 * Wraps an action so that its outcome ends in a toast and callers learn which named action is
 * running. A failure is caught here, so the caller's promise does not reject because of it.
 */
import { useToast } from '@kelva/ui'
import { useState } from 'react'
import { useOneAtATime } from '../../../core/hooks/useOneAtATime'
import { useApiErrorText } from '../../../core/server/errorTexts'

/** Runs one action of an event's panel at a time, and says how it went. */
export function useEventAction<Name extends string>() {
  const { toast } = useToast()
  const errorText = useApiErrorText()
  const { isBusy, run: runOnce } = useOneAtATime()
  const [latest, setLatest] = useState<Name | null>(null)

  const run = (name: Name, act: () => Promise<unknown>, done?: string): Promise<void> =>
    runOnce(async () => {
      setLatest(name)
      try {
        await act()
        if (done) toast({ id: `ev-${name}`, tone: 'success', title: done })
      } catch (error) {
        toast({ tone: 'error', title: errorText(error) })
      }
    })
  // The last name stays stored after the action ends, so isBusy must hide it.
  return { running: isBusy ? latest : null, run }
}
