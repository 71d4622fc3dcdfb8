import { useRef, useState } from 'react'
import type { CardDetail } from '../../../../core/domain/boards'
import { settleCardDraft, useCardDraft, writeCardDraft } from '../cardDrafts'

/**
 * A field whose text becomes a part of the card. It is sent once at a time, and given up only when the server has it; what
 * is typed in the meantime stays.
 */
export function useDraftForm(card: CardDetail, field: 'comment' | 'item', send: (text: string) => Promise<boolean>) {
  const text = useCardDraft(card.id, field) ?? ''
  const [isSending, setIsSending] = useState(false)
  // The state arrives with the next render, which is too late for a second press.
  const sending = useRef(false)

  async function submit() {
    if (sending.current || !text.trim()) return
    sending.current = true
    setIsSending(true)
    if (await send(text.trim())) settleCardDraft(card.id, field, text)
    sending.current = false
    setIsSending(false)
  }
  return { text, setText: (next: string) => writeCardDraft(card.id, field, next || undefined), isSending, submit }
}
