/** The state of forums in this browser: the chosen layouts and the posts being written. */

import type { Snowflake } from '@kelva/contract/records'
import { readStoredJson, writeStoredJson } from '../../../core/host/storage'
import { forgetOwnDraft, readOwnDraft, writeOwnDraft } from '../../../core/messages/drafts'

const LAYOUT_KEY = 'kelva.forum.layout'
const draftKey = (forumId: Snowflake) => `kelva.forumDraft.${forumId}`

export type ForumLayout = 'list' | 'grid'

export interface ForumDraft {
  title: string
  /** The chosen tags' identifiers. */
  tags: Snowflake[]
  body: string
}

/** The user's layout of a forum, else the forum's own. */
export function loadForumLayout(forumId: Snowflake, forumDefault: string | null | undefined): ForumLayout {
  const stored = readStoredJson<Record<Snowflake, unknown>>(LAYOUT_KEY, {})[forumId]
  if (stored === 'grid' || stored === 'list') return stored
  return forumDefault === 'grid' || forumDefault === 'gallery' ? 'grid' : 'list'
}

export function saveForumLayout(forumId: Snowflake, layout: ForumLayout): void {
  writeStoredJson(LAYOUT_KEY, { ...readStoredJson(LAYOUT_KEY, {}), [forumId]: layout })
}

export function loadForumDraft(forumId: Snowflake): ForumDraft {
  const { title, tags, body } = readOwnDraft<ForumDraft>(draftKey(forumId))
  return {
    title: typeof title === 'string' ? title : '',
    tags: Array.isArray(tags) ? tags.filter((tag) => typeof tag === 'string') : [],
    body: typeof body === 'string' ? body : '',
  }
}

export const isBlankDraft = ({ title, tags, body }: ForumDraft): boolean =>
  !title.trim() && !body.trim() && tags.length === 0

/** Returns whether the draft is stored now; a blank one is removed instead. */
export function saveForumDraft(forumId: Snowflake, draft: ForumDraft): boolean {
  if (!isBlankDraft(draft)) return writeOwnDraft(draftKey(forumId), draft)
  clearForumDraft(forumId)
  return false
}

export function clearForumDraft(forumId: Snowflake): void {
  forgetOwnDraft(draftKey(forumId))
}
