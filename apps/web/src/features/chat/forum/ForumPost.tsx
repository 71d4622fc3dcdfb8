/*
 * Turns one thread record into a card inside a list item. The thread supplies the title, counts
 * and flags, its preview the text, image and author, and the store the owner and the nickname in
 * this community.
 */
import type { Channel, Snowflake, Thread } from '@kelva/contract/records'
import { ForumPostCard } from '@kelva/ui'
import { useMemo } from 'react'
import { threadPath } from '../../../core/communities/threadPath'
import { knownPlainText } from '../../../core/markup/knownText'
import { useGatewayStore } from '../../../core/realtime/store'
import { toBasicPersonView } from '../../../core/realtime/views'
import { recordRow } from '../../../shell/parts/recordRow'
import type { ForumLayout } from './forumStorage'

interface ForumPostProps {
  communityId: Snowflake
  forum: Channel
  post: Thread
  layout: ForumLayout
  /** When somebody last wrote, in words. */
  activity: string | null
}

/** One post in the list of a forum. Rendered again only when the post itself changes. */
export const ForumPost = recordRow(function ForumPost({ communityId, forum, post, layout, activity }: ForumPostProps) {
  const { id, name, preview, appliedTags, messageCount, archived, locked, me, ownerId } = post
  const owner = useGatewayStore((state) => state.users[ownerId])
  // The author of the preview goes first, and the owner stands in without one. If the store does
  // not know the owner either, the card gets null as its author.
  const user = preview?.author ?? owner
  // Selects the nickname alone, so changes to other members do not render this card again.
  const nickname = useGatewayStore((state) => (user ? state.members[communityId]?.[user.id]?.nickname : null))
  const author = useMemo(() => (user ? toBasicPersonView(user, nickname) : null), [user, nickname])
  // A missing preview counts as empty text, which reaches the card as null.
  const text = knownPlainText(preview?.content ?? '', communityId)
  return (
    <li>
      <ForumPostCard
        layout={layout}
        href={threadPath(communityId, forum.id, id)}
        title={name}
        headingLevel={2}
        author={author}
        preview={text || null}
        image={preview?.image && { src: preview.image.url, art: preview.image.art, spoiler: preview.image.spoiler }}
        tags={(forum.availableTags ?? [])
          .filter((tag) => appliedTags.includes(tag.id))
          .map((tag) => ({ id: tag.id, label: tag.name, emoji: tag.emoji }))}
        replies={messageCount}
        reactions={preview?.reactionCount ?? 0}
        activity={activity}
        archived={archived}
        locked={locked}
        joined={me?.joined ?? false}
      />
    </li>
  )
}, 'li')
