import { useToast } from '@kelva/ui'
import { useRef, useState } from 'react'
import { ApiError } from '../../../core/server/api'
import { useApiErrorText } from '../../../core/server/errorTexts'
import { useI18nNamespace } from '../../../core/texts/i18n'

/** One line of text that becomes something on the board. It is sent once at a time, and given up only when it is there. */
export function useQuickAdd(failureText: 'createCardFailed' | 'createListFailed') {
  const { t } = useI18nNamespace('boards')
  const { toast } = useToast()
  const errorText = useApiErrorText()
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
      const sub = error instanceof ApiError ? errorText(error) : undefined
      toast({ tone: 'error', title: t(failureText), sub })
    } finally {
      sending.current = false
      setIsSending(false)
    }
  }
  return { text, setText, isSending, add }
}
