/**
 * What has been written about cards and is not on the server yet. It stands here and not in the fields, for a dialog may be
 * closed while its text is on the way, and the server may refuse it.
 */
import { create } from 'zustand'
import { onAccountChange } from '../../../core/account/accountReset'
import type { Snowflake } from '../../../core/records'

type Field = 'description' | 'comment' | 'item'

interface CardDrafts {
  texts: Readonly<Record<string, string>>
}

const useStore = create<CardDrafts>()(() => ({ texts: {} }))
onAccountChange(() => useStore.setState({ texts: {} }))

const keyOf = (cardId: Snowflake, field: Field) => `${field} ${cardId}`

/** The text of a field, or undefined where nothing has been begun. */
export const useCardDraft = (cardId: Snowflake, field: Field): string | undefined =>
  useStore((state) => state.texts[keyOf(cardId, field)])

export const cardDraft = (cardId: Snowflake, field: Field): string | undefined =>
  useStore.getState().texts[keyOf(cardId, field)]

export function writeCardDraft(cardId: Snowflake, field: Field, text: string | undefined): void {
  const { [keyOf(cardId, field)]: _, ...others } = useStore.getState().texts
  useStore.setState({ texts: text === undefined ? others : { ...others, [keyOf(cardId, field)]: text } })
}

/** Takes away what the server has now. What was written behind it meanwhile stays. */
export function settleCardDraft(cardId: Snowflake, field: Field, sent: string): void {
  const text = cardDraft(cardId, field)
  if (text?.startsWith(sent)) writeCardDraft(cardId, field, text.slice(sent.length).trimStart() || undefined)
}
