/**
 * Texts about cards that are not on the server yet. They are kept here and not in the fields, since a dialog may be
 * closed while its text is being sent, and the server may refuse it.
 */

import type { Snowflake } from '@kelva/contract/records'
import { create } from 'zustand'
import { onAccountChange } from '../../../core/account/accountReset'
import { over } from '../../../shell/parts/edits'

export type DraftField = 'description' | 'comment'

interface CardDraft {
  text: string
  /** The text when it was begun. */
  from?: string
  /** The text that is being sent. */
  sent?: string
}

const useStore = create<{ drafts: Readonly<Record<string, CardDraft>> }>()(() => ({ drafts: {} }))
onAccountChange(() => useStore.setState({ drafts: {} }))

const keyOf = (cardId: Snowflake, field: DraftField) => `${field} ${cardId}`

/** Undefined where nothing has been begun. */
export const useCardDraft = (cardId: Snowflake, field: DraftField): CardDraft | undefined =>
  useStore((state) => state.drafts[keyOf(cardId, field)])

export const cardDraft = (cardId: Snowflake, field: DraftField): CardDraft | undefined =>
  useStore.getState().drafts[keyOf(cardId, field)]

/** Whether somebody else has written something new that the draft would overwrite. */
export function isOvertaken(draft: CardDraft | undefined, stored: string): boolean {
  if (draft?.from === undefined) return false
  const edits = { mine: { text: { from: draft.from, to: draft.text } }, sent: null }
  return 'text' in over(edits, { text: stored }).overtaken
}

function putDraft(cardId: Snowflake, field: DraftField, draft: CardDraft | undefined): void {
  const key = keyOf(cardId, field)
  const { [key]: _, ...others } = useStore.getState().drafts
  useStore.setState({ drafts: draft ? { ...others, [key]: draft } : others })
}

/** `from` is the text that the draft replaces; it is stored only when the draft begins. */
export const writeCardDraft = (cardId: Snowflake, field: DraftField, text: string, from?: string): void =>
  putDraft(cardId, field, { from, ...cardDraft(cardId, field), text })

export const dropCardDraft = (cardId: Snowflake, field: DraftField): void => putDraft(cardId, field, undefined)

/**
 * Sends a draft, once at a time. It is removed only when `send` says that the server has it; what was typed meanwhile
 * stays.
 */
export async function sendCardDraft(
  cardId: Snowflake,
  field: DraftField,
  send: (text: string) => Promise<boolean>,
): Promise<void> {
  const draft = cardDraft(cardId, field)
  if (!draft || draft.sent !== undefined) return
  const sent = draft.text
  putDraft(cardId, field, { ...draft, sent })
  const isSaved = await send(sent)
  const text = cardDraft(cardId, field)?.text
  if (text === undefined) return
  const rest = isSaved && text.startsWith(sent) ? text.slice(sent.length).trimStart() : text
  putDraft(cardId, field, rest || !isSaved ? { from: draft.from, text: rest } : undefined)
}
