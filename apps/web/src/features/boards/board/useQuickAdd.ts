import { useState } from 'react'
import { useOneAtATime } from '../../../core/hooks/useOneAtATime'
import { useTellFailure } from '../card/useCardWrite'

/** One line of text that becomes something on the board. It is sent once at a time, and given up only when it is there. */
export function useQuickAdd(failureText: 'createCardFailed' | 'createListFailed') {
  const tellFailure = useTellFailure()
  const [text, setText] = useState('')
  const { isBusy: isSending, run } = useOneAtATime()

  async function add(create: (text: string) => Promise<void>) {
    const trimmed = text.trim()
    if (!trimmed) return
    await run(async () => {
      try {
        await create(trimmed)
        setText('')
      } catch (error) {
        tellFailure(error, failureText)
      }
    })
  }
  return { text, setText, isSending, add }
}
