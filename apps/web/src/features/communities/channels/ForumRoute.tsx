/*
 * Picks the view for a forum address: the list of posts without a `threadId`, otherwise that one
 * post with the forum as its parent.
 */
import type { Channel, Snowflake } from '@kelva/contract/records'
import { ContentSkeleton } from '../../../core/routes/placeholders'
import { ForumPostList, ThreadView } from '../../chat'

interface ForumRouteProps {
  communityId: Snowflake
  forum: Channel
  /** The open post. */
  threadId: Snowflake | null
  /**
   * Passed on with an open post; the list of posts doesn't use it.
   */
  messageId: Snowflake | null
}

/** A forum channel: its posts, or one of them. */
export function ForumRoute({ communityId, forum, threadId, messageId }: ForumRouteProps) {
  if (!threadId) {
    return <ForumPostList key={forum.id} communityId={communityId} forum={forum} placeholder={<ContentSkeleton />} />
  }
  // The key remounts the view when another post is opened, so no state of the previous post is
  // carried over.
  return (
    <ThreadView
      key={threadId}
      communityId={communityId}
      parent={forum}
      threadId={threadId}
      messageId={messageId}
      mode="post"
      placeholder={<ContentSkeleton />}
    />
  )
}
