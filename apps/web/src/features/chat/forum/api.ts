import type { Snowflake, Thread } from '@kelva/contract/records'
import { useInfiniteQuery } from '@tanstack/react-query'
import { api, path } from '../../../core/server/api'
import { useThreadStore } from '../threads/threadStore'
import type { ForumSort, PostFilter } from './forumPosts'

const FORUM_PAGE_SIZE = 25
const FRESH_MS = 15_000

interface PostPage {
  posts: Thread[]
  nextCursor?: string | null
}

export const forumPostsKey = ['forum-posts'] as const

/** The posts of a forum, page by page. Each combination of order and filter is a list of its own. */
export const useForumPosts = (forumId: Snowflake, sort: ForumSort, { tag, search, archived }: PostFilter) =>
  useInfiniteQuery({
    queryKey: [...forumPostsKey, forumId, sort, tag, search, archived],
    queryFn: async ({ pageParam: cursor, signal }) => {
      const page = await api.get<PostPage>(path`/channels/${forumId}/posts`, {
        query: { sort, tag, q: search || undefined, archived, cursor, limit: FORUM_PAGE_SIZE },
        signal,
      })
      // Done here and not where pages are read: cached pages may be older than later events.
      useThreadStore.getState().upsert(page.posts)
      return page
    },
    initialPageParam: undefined as string | undefined,
    getNextPageParam: (page) => page.nextCursor || undefined,
    staleTime: FRESH_MS,
  })
