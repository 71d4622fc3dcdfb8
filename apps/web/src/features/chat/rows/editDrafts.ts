import type { Snowflake } from '@kelva/contract/records'
import { onAccountChange } from '../../../core/account/accountReset'
import type { MentionMap } from '../composer/mentionMap'

export interface EditDraft {
  text: string
  map: MentionMap
  /** The message's text when the writing began. */
  from: string
}

/**
 * The texts of open message editors. A row is removed when it is scrolled out of view, and a change may be refused
 * after its author has moved on; the text must survive both.
 */
export const editDrafts = new Map<Snowflake, EditDraft>()

let opened: Snowflake | null = null

/** Marks that the author opens the editor of the message now; it does not merely come back into view. */
export function announceEditor(messageId: Snowflake): void {
  opened = messageId
}

export const isEditorOpening = (messageId: Snowflake) => opened === messageId

export function editorHasOpened(): void {
  opened = null
}

onAccountChange(() => editDrafts.clear())
