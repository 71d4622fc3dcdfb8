/*
 * Lays out a forum post as a card: tags and state badges, a title that links to the post, a
 * preview and a foot of counts. ForumPostCard prepares the picture once and places it before or
 * after the text depending on the layout. Optional parts are left out when their data is missing,
 * so a bare post shrinks to its title and reply count. PostCount draws the small figures of the
 * foot, each with a spoken label. Nothing is stored here; what is shown follows from the props.
 */
import { type ElementType, type ReactNode, useId } from 'react'
import { Scene } from '../../art/Scene'
import { joinClassNames } from '../../joinClassNames'
import { useUiText } from '../../locale'
import type { PersonView } from '../../views'
import { Avatar } from '../Avatar/Avatar'
import { Badge } from '../Badge/Badge'
import { Chip } from '../Chip/Chip'
import { Icon } from '../Icon/Icon'
import { UiLink } from '../Link/Link'
import '../Card/Card.css'
import './ForumPostCard.css'

export interface ForumPostCardProps {
  title: string
  href: string
  author: PersonView | null
  /**
   * Opens with the author's name when there is an author, and is left out when empty.
   */
  preview?: string | null
  /**
   * An address wins over art; with neither, the card has no picture.
   */
  image?: { src?: string | null; art?: string | null; spoiler?: boolean } | null
  /**
   * The id serves as the React key, so it must be unique within the post.
   */
  tags?: readonly { id: string; label: string; emoji?: string | null }[]
  /**
   * Shown even at 0, unlike reactions, which appear only above 0.
   */
  replies: number
  reactions?: number
  /** When somebody last wrote. */
  activity?: string | null
  /**
   * A grid card has its picture before the text, a list card after it.
   */
  layout?: 'list' | 'grid'
  archived?: boolean
  locked?: boolean
  joined?: boolean
  /**
   * Should fit the outline of the page around the card.
   */
  headingLevel?: 2 | 3 | 4 | 5 | 6
  /**
   * Added at the end of the foot.
   */
  meta?: ReactNode
  className?: string
}

/** One post of a forum. Its link covers the whole card. */
export function ForumPostCard({
  title,
  href,
  author,
  preview,
  image,
  tags = [],
  replies,
  reactions = 0,
  activity,
  layout = 'list',
  archived = false,
  locked = false,
  joined = false,
  headingLevel = 3,
  meta,
  className,
}: ForumPostCardProps) {
  const text = useUiText()
  // Ties the article to its heading as its accessible name; useId keeps the ids of several cards
  // apart.
  const titleId = useId()
  // The capital letter matters: JSX would take a lower-case name for a literal tag.
  const Heading: ElementType = `h${headingLevel}`
  // The title's length is the seed, so the scene gets the same one on each render: "Hello" gives
  // 5. The picture is hidden from assistive technology because the title already names the card.
  const media = (image?.src || image?.art) && (
    <div className={joinClassNames('qv-post-media', image.spoiler && 'is-spoiler')} aria-hidden="true">
      {image.src ? (
        <img src={image.src} alt="" loading="lazy" decoding="async" draggable={false} />
      ) : (
        <Scene kind={image.art ?? undefined} seed={title.length} />
      )}
    </div>
  )
  return (
    <article
      className={joinClassNames('qv-card', 'is-interactive', 'qv-post', `qv-post--${layout}`, className)}
      aria-labelledby={titleId}
    >
      {layout === 'grid' && media}
      <div className="qv-post-main">
        {(tags.length > 0 || archived || locked) && (
          <div className="qv-post-tags">
            {locked && (
              <Badge tone="outline" icon="lock">
                {text('discussions.forum.locked')}
              </Badge>
            )}
            {archived && <Badge tone="outline">{text('discussions.forum.archived')}</Badge>}
            {tags.map((tag) => (
              <Chip key={tag.id} tag>
                {tag.emoji && <span aria-hidden="true">{tag.emoji}</span>}
                {tag.label}
              </Chip>
            ))}
          </div>
        )}
        <Heading className="qv-post-title" id={titleId}>
          <UiLink href={href}>{title}</UiLink>
        </Heading>
        {preview && (
          <p className="qv-post-preview">
            {author && <b>{author.name}: </b>}
            {preview}
          </p>
        )}
        <div className="qv-post-foot">
          {author && (
            <span className="qv-post-author">
              <Avatar person={author} size={20} decorative />
              <span className="qv-truncate">{author.name}</span>
            </span>
          )}
          <PostCount icon="chat" count={replies} label={text('discussions.forum.replies', { count: replies })} />
          {reactions > 0 && (
            <PostCount
              icon="reaction"
              count={reactions}
              label={text('discussions.forum.reactions', { count: reactions })}
            />
          )}
          {joined && <PostCount icon="check" label={text('discussions.forum.following')} />}
          {activity && <span>{activity}</span>}
          {meta}
        </div>
      </div>
      {layout === 'list' && media}
    </article>
  )
}

/**
 * The bare number is hidden from screen readers because the label is built with the same count,
 * which would otherwise be read twice. A count of 0 is still drawn; only a missing one leaves the
 * icon alone.
 */
function PostCount({ icon, count, label }: { icon: 'chat' | 'reaction' | 'check'; count?: number; label: string }) {
  return (
    <span className="qv-post-count" title={label}>
      <Icon name={icon} size={16} />
      {count !== undefined && <span aria-hidden="true">{count}</span>}
      <span className="qv-sr">{label}</span>
    </span>
  )
}
