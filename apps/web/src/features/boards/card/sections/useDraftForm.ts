import type { CardDetail } from '@kelva/contract/boards'
import { type DraftField, dropCardDraft, sendCardDraft, useCardDraft, writeCardDraft } from '../cardDrafts'

/** A field whose text becomes a part of the card. It stays there until the server has it. */
export function useDraftForm(card: CardDetail, field: DraftField, send: (text: string) => Promise<boolean>) {
  const draft = useCardDraft(card.id, field)
  const text = draft?.text ?? ''
  return {
    text,
    setText: (next: string) => (next ? writeCardDraft(card.id, field, next) : dropCardDraft(card.id, field)),
    isSending: draft?.sent !== undefined,
    submit() {
      if (text.trim()) void sendCardDraft(card.id, field, (sent) => send(sent.trim()))
    },
  }
}
