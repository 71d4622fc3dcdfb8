import { useState } from 'react'
import { useOneAtATime } from '../../core/hooks/useOneAtATime'

/**
 * Sends what a dialog or a form asks for, once at a time, and keeps the sentence about why the last try failed; null for a
 * reason of which nothing is said.
 */
export function useSubmission(errorText: (reason: unknown) => string | null) {
  const { isBusy: isSending, run } = useOneAtATime()
  const [error, setError] = useState<string | null>(null)

  const submit = (send: () => Promise<unknown>): Promise<void> =>
    run(async () => {
      setError(null)
      try {
        await send()
      } catch (reason) {
        setError(errorText(reason))
      }
    })

  return { isSending, error, setError, submit }
}
