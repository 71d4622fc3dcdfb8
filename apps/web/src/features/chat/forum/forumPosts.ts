/** Which posts a forum shows, and in what order. */

import type { Snowflake, Thread } from '@kelva/contract/records'
import { compareIdStrings } from '@kelva/contract/snowflake'
import { foldForMatch } from '@kelva/shared/folding'
import type { ThreadMap } from '../threads/threadRecords'

export const FORUM_SORTS = ['activity', 'new', 'replies'] as const
export type ForumSort = (typeof FORUM_SORTS)[number]

export interface PostFilter {
  tag: Snowflake | null
  /** Trimmed; empty for every post. */
  search: string
  archived: boolean
}

/**
 * All three conditions must hold. Both name and search are folded, so they have to go through the
 * same function to be comparable.
 */
export function forumPostMatches(post: Thread, { tag, search, archived }: PostFilter): boolean {
  return (
    post.archived === archived &&
    (tag === null || post.appliedTags.includes(tag)) &&
    foldForMatch(post.name).includes(foldForMatch(search))
  )
}

/**
 * Every order ends in the newest identifier first, so ties have a fixed order: two posts with 0
 * replies are sorted by identifier.
 */
export function forumPostOrder(sort: ForumSort): (a: Thread, b: Thread) => number {
  const newest = (a: Thread, b: Thread) => compareIdStrings(b.id, a.id)
  if (sort === 'new') return newest
  if (sort === 'replies') return (a, b) => b.messageCount - a.messageCount || newest(a, b)
  return (a, b) => compareIdStrings(b.lastMessageId ?? '', a.lastMessageId ?? '') || newest(a, b)
}

/** The loaded posts as the store knows them now, together with those that came or changed through events. */
export function forumPostsView(
  loaded: readonly Thread[],
  stored: ThreadMap,
  forumId: Snowflake,
  sort: ForumSort,
  filter: PostFilter,
  deleted: Readonly<Record<Snowflake, true>>,
): Thread[] {
  // The stored copy wins over the loaded one, so a rename or archiving shows without reading the
  // page again.
  const posts = new Map(loaded.map((post) => [post.id, stored[post.id] ?? post]))
  // Stored threads of this forum may match another tag or search, or be archived, which is why the
  // filter runs here again. The map is keyed by identifier, so a post that is both loaded and
  // stored appears once.
  for (const thread of Object.values(stored)) if (thread.parentId === forumId) posts.set(thread.id, thread)
  return [...posts.values()]
    .filter((post) => post.parentId === forumId && !deleted[post.id] && forumPostMatches(post, filter))
    .sort(forumPostOrder(sort))
}
