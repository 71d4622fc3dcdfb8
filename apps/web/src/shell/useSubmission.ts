import { useRef, useState } from 'react'

/** Sends what a dialog or a form asks for, once at a time, and keeps the sentence about why the last try failed. */
export function useSubmission(errorText: (reason: unknown) => string) {
  const [isSending, setIsSending] = useState(false)
  const [error, setError] = useState<string | null>(null)
  // The state arrives with the next render, which is too late for a double click.
  const sending = useRef(false)

  async function submit(send: () => Promise<unknown>): Promise<void> {
    if (sending.current) return
    sending.current = true
    setIsSending(true)
    setError(null)
    try {
      await send()
    } catch (reason) {
      setError(errorText(reason))
    } finally {
      sending.current = false
      setIsSending(false)
    }
  }

  return { isSending, error, setError, submit }
}
