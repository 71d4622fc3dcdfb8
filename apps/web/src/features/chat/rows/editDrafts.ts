import type { Snowflake } from '../../../core/records'
import type { MentionMap } from '../composer/mentionMap'

/**
 * What is being written into open message editors. A row that is scrolled out of view leaves the page, and its text must
 * not go with it.
 */
export const editDrafts = new Map<Snowflake, { text: string; map: MentionMap }>()
