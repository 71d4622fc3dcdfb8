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
 * What was typed into message editors. A row that is scrolled out of view leaves the page, and a change may be refused
 * after its writer has gone on to something else; the text must not go with them.
 */
export const editDrafts = new Map<Snowflake, EditDraft>()

let opened: Snowflake | null = null

/** Tells the editor of the message that its author opens it now; it does not merely come back into view. */
export function announceEditor(messageId: Snowflake): void {
  opened = messageId
}

export const isEditorOpening = (messageId: Snowflake) => opened === messageId

export function editorHasOpened(): void {
  opened = null
}

onAccountChange(() => editDrafts.clear())
