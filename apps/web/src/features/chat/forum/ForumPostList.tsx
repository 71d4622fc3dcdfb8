/*
 * Shows a forum as a page with header, tools, tag filter, list and the dialog for a new post.
 * ForumPostList holds what the user has set, and Posts turns the sort and filter into a query. The
 * loaded pages then go through forumPostsView together with the threads and deletions of the
 * thread store, so the list is computed again when either side changes. The layout affects only
 * the look and takes no part in the query.
 */
import { hasPermission, permissionMask } from '@kelva/contract/permissions'
import type { Channel, Snowflake } from '@kelva/contract/records'
import { Button, EmptyState } from '@kelva/ui'
import { type ReactNode, useMemo, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useMembersAside } from '../../../core/frame/layoutState'
import { lazyComponent } from '../../../core/frame/lazyCode'
import { useDebouncedValue } from '../../../core/hooks/useDebouncedValue'
import { selectChannelPermissions } from '../../../core/realtime/permissions'
import { useGatewayStore } from '../../../core/realtime/store'
import { StatusPageLink } from '../../../core/routes/errorPages'
import { formatRelativeTime, useNow } from '../../../core/texts/format'
import { useLanguage } from '../../../core/texts/i18n'
import { LoadMore } from '../../../shell/parts/LoadMore'
import { useThreadStore } from '../threads/threadStore'
import { ChatHeader } from '../view/ChatHeader'
import { ViewAside } from '../view/ViewAside'
import { useForumPosts } from './api'
import { ForumListSkeleton } from './ForumListSkeleton'
import { ForumPost } from './ForumPost'
import { ForumTags, ForumToolbar } from './ForumToolbar'
import { FORUM_SORTS, type ForumSort, forumPostsView, type PostFilter } from './forumPosts'
import { loadForumLayout, saveForumLayout } from './forumStorage'
import './forum.css'

/**
 * Imported on demand, as it is rendered only while isWriting holds.
 */
const NewForumPostDialog = lazyComponent(
  () => import('./NewForumPostDialog').then((module) => module.NewForumPostDialog),
  ['threads', 'chat', 'community'],
)

const SEARCH_DELAY_MS = 300
/**
 * One mask for the three permissions, built once because it is the same for every forum.
 */
const POSTING = permissionMask('VIEW_CHANNEL', 'SEND_MESSAGES', 'READ_MESSAGE_HISTORY')

export interface ForumPostListProps {
  communityId: Snowflake
  forum: Channel
}

/** A forum channel: its posts, and the button for a new one. Give it the forum's id as key. */
export function ForumPostList({ communityId, forum }: ForumPostListProps) {
  const { t } = useTranslation('threads')
  const members = useMembersAside()
  // The initialiser runs on the first render only, like the one for the sort below. This is why
  // the forum's id is needed as key: without it the next forum would keep the layout, sort, search
  // and tag of the one before.
  const [layout, setLayout] = useState(() => loadForumLayout(forum.id, forum.defaultLayout))
  // A default order that is missing or not among FORUM_SORTS becomes 'activity'.
  const [sort, setSort] = useState<ForumSort>(
    () => FORUM_SORTS.find((known) => known === forum.defaultSortOrder) ?? 'activity',
  )
  const [search, setSearch] = useState('')
  const [tag, setTag] = useState<Snowflake | null>(null)
  const [archived, setArchived] = useState(false)
  const [isWriting, setIsWriting] = useState(false)
  // The input shows each keystroke at once, while the filter waits until typing has paused for 300
  // ms. Trimming comes first, so a space at the end does not change the search.
  const settledSearch = useDebouncedValue(search.trim(), SEARCH_DELAY_MS)
  // Keeps its identity until one of the parts changes, because the memo in Posts depends on the
  // object.
  const filter = useMemo(() => ({ tag, search: settledSearch, archived }), [tag, settledSearch, archived])
  const mayPost = useGatewayStore((state) => hasPermission(selectChannelPermissions(state, forum.id), POSTING))

  // False without the permission. The toolbar and the empty list share this element, and the
  // latter also reads from it whether to invite the user to write.
  const newPost = mayPost && (
    <Button size="sm" icon="plus" onClick={() => setIsWriting(true)}>
      {t('forum.newPost')}
    </Button>
  )
  return (
    <>
      <main className="qv-panel qv-panel--content qv-main" aria-label={forum.name}>
        <ChatHeader
          channelId={forum.id}
          communityId={communityId}
          type="FORUM"
          icon="forum"
          title={forum.name}
          topic={forum.topic}
          members={members}
        />
        <div className="forum">
          <ForumToolbar
            search={search}
            onSearchChange={setSearch}
            sort={sort}
            onSortChange={setSort}
            archived={archived}
            onArchivedChange={setArchived}
            layout={layout}
            onLayoutChange={(next) => {
              setLayout(next)
              // Read back by the initialiser of layout the next time this forum is opened.
              saveForumLayout(forum.id, next)
            }}
          >
            {newPost}
          </ForumToolbar>
          {forum.availableTags && forum.availableTags.length > 0 && (
            <ForumTags tags={forum.availableTags} value={tag} onChange={setTag} />
          )}
          <Posts
            communityId={communityId}
            forum={forum}
            sort={sort}
            filter={filter}
            layout={layout}
            newPost={newPost}
          />
        </div>
      </main>
      <ViewAside communityId={communityId} members={members} label={forum.name} />
      {isWriting && <NewForumPostDialog communityId={communityId} forum={forum} onClose={() => setIsWriting(false)} />}
    </>
  )
}

interface PostsProps extends ForumPostListProps {
  sort: ForumSort
  filter: PostFilter
  layout: 'list' | 'grid'
  /** The button that starts a post; absent for those who may only read. */
  newPost: ReactNode
}

/**
 * Runs the query and shows its result. The clock is read here, so a new value of now renders the
 * list but not the header or the toolbar.
 */
function Posts({ communityId, forum, sort, filter, layout, newPost }: PostsProps) {
  const { t } = useTranslation('threads')
  const locale = useLanguage()
  const now = useNow()
  const query = useForumPosts(forum.id, sort, filter)
  const stored = useThreadStore((state) => state.byId)
  const deleted = useThreadStore((state) => state.deleted)
  // Joins the pages into one list before the view is made: pages of 25 and 10 posts give 35. Until
  // the first answer that list is empty, and the view rests on the stored threads alone.
  const posts = useMemo(() => {
    const loaded = (query.data?.pages ?? []).flatMap((page) => page.posts)
    return forumPostsView(loaded, stored, forum.id, sort, filter, deleted)
  }, [query.data, stored, deleted, forum.id, sort, filter])

  // The order of the checks matters. An error fills the place only when there are no posts, so a
  // failed later page leaves the loaded ones on screen. The empty state comes last, once there are
  // neither posts nor further pages.
  function body(): ReactNode {
    if (query.isPending) return <ForumListSkeleton layout={layout} />
    if (query.isError && posts.length === 0) {
      return (
        <EmptyState
          kind="server-error"
          size={120}
          title={t('forum.errorTitle')}
          description={t('forum.errorBody')}
          action={
            <>
              <Button variant="secondary" onClick={() => void query.refetch()}>
                {t('forum.retry')}
              </Button>
              <StatusPageLink />
            </>
          }
        />
      )
    }
    if (posts.length > 0) {
      return (
        <ul
          className={layout === 'grid' ? 'qv-forum-grid forum-posts' : 'forum-list forum-posts'}
          aria-label={t('forum.listLabel', { name: forum.name })}
        >
          {posts.map((post) => (
            <ForumPost
              key={post.id}
              communityId={communityId}
              forum={forum}
              post={post}
              layout={layout}
              activity={post.lastMessageAt ? formatRelativeTime(Date.parse(post.lastMessageAt), now, locale) : null}
            />
          ))}
        </ul>
      )
    }
    // Matching posts may be on a page that has not been loaded yet.
    if (query.hasNextPage) return <ForumListSkeleton layout={layout} />
    // Any of the three narrows the list, so an empty result then speaks of no match and not of an
    // empty forum.
    const isFiltered = filter.search !== '' || filter.tag !== null || filter.archived
    const invitation = newPost ? t('forum.emptyBody') : undefined
    // The button is left out in the archived view, even for those who may post.
    return (
      <EmptyState
        kind="no-threads"
        size={140}
        title={isFiltered ? t('forum.noMatchTitle') : undefined}
        description={isFiltered ? t('forum.noMatchBody') : invitation}
        action={!filter.archived && newPost}
      />
    )
  }

  // LoadMore stays below whatever body returns, so further pages can be requested even while no
  // loaded post matches.
  return (
    <div className="forum-body" aria-busy={query.isFetching}>
      {body()}
      <LoadMore query={query} label={t('forum.more')} className="forum-more" />
    </div>
  )
}
