import type { Snowflake } from '../../../core/records'
import type { MentionMap } from '../composer/mentionMap'

export interface EditDraft {
  text: string
  map: MentionMap
  /** The editor was left and has been opened again. */
  reopened?: boolean
}

/**
 * What is being written into message editors. A row that is scrolled out of view leaves the page, and a change may be
 * refused after its writer has gone on to something else; the text must not go with them.
 */
export const editDrafts = new Map<Snowflake, EditDraft>()
