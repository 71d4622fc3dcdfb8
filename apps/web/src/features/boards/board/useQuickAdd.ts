import { useRef, useState } from 'react'
import { useTellFailure } from '../card/useCardWrite'

/** One line of text that becomes something on the board. It is sent once at a time, and given up only when it is there. */
export function useQuickAdd(failureText: 'createCardFailed' | 'createListFailed') {
  const tellFailure = useTellFailure()
  const [text, setText] = useState('')
  const [isSending, setIsSending] = useState(false)
  // The state arrives with the next render, which is too late for a second press.
  const sending = useRef(false)

  async function add(create: (text: string) => Promise<void>) {
    const trimmed = text.trim()
    if (!trimmed || sending.current) return
    sending.current = true
    setIsSending(true)
    try {
      await create(trimmed)
      setText('')
    } catch (error) {
      tellFailure(error, failureText)
    } finally {
      sending.current = false
      setIsSending(false)
    }
  }
  return { text, setText, isSending, add }
}
