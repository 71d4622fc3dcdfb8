/*
 * Draws one conversation as a card: a picture, a name, an optional channel, the time, the last
 * text and an unread count. Picture chooses whose picture to show, independently of the name: with
 * both a community and a person given, the picture is the community's while the default name is
 * the person's.
 */
import type { ReactNode } from 'react'
import { clickableRowProps } from '../../clickableRow'
import { usePluralText } from '../../counts'
import { joinClassNames } from '../../joinClassNames'
import type { CommunityView, PersonView } from '../../views'
import { Avatar } from '../Avatar/Avatar'
import { CommunityIcon } from '../CommunityIcon/CommunityIcon'
import { Count } from '../Count/Count'
import '../Card/Card.css'
import './ConversationCard.css'

export interface ConversationCardProps {
  /** Whose picture it carries: a community's, that of two people of a group, or one person's. */
  community?: CommunityView | null
  /**
   * A pair gives no default name, so a card with nothing but a group needs name as well.
   */
  group?: readonly [PersonView, PersonView] | null
  person?: PersonView | null
  /** In place of the person's or the community's name. */
  name?: string
  /** The name of a channel. */
  channel?: string | null
  /** What was said last. */
  text: ReactNode
  /**
   * Shown as it is, so the caller formats it.
   */
  time: string
  unread?: number
  onOpen?: () => void
  className?: string
}

/** A conversation to continue. */
export function ConversationCard({
  community,
  group,
  person,
  name = person?.name ?? community?.name,
  channel,
  text,
  time,
  unread = 0,
  onOpen,
  className,
}: ConversationCardProps) {
  const pluralText = usePluralText()
  // Zero and negative counts look the same as no count: neither the is-unread class nor the badge
  // appears.
  const isUnread = unread > 0
  return (
    <div
      className={joinClassNames('qv-card', 'qv-conv', 'is-interactive', isUnread && 'is-unread', className)}
      {...clickableRowProps(onOpen)}
    >
      <Picture community={community} group={group} person={person} />
      <div className="qv-conv-text">
        <div className="qv-conv-top">
          <span className="qv-conv-name qv-t-label qv-truncate">{name}</span>
          {channel && <span className="qv-conv-channel qv-t-caption qv-truncate">#{channel}</span>}
          <span className="qv-conv-time qv-t-caption">{time}</span>
        </div>
        <div className="qv-conv-last qv-t-sm qv-truncate">{text}</div>
      </div>
      {isUnread && <Count label={pluralText('cards.conv.unread', unread)}>{unread}</Count>}
    </div>
  )
}

/**
 * The first match wins: community, then group, then person. The avatars are decorative because the
 * name stands beside them as text. With none of the three, the null or undefined person is
 * returned and React renders nothing.
 */
function Picture({ community, group, person }: Pick<ConversationCardProps, 'community' | 'group' | 'person'>) {
  if (community) return <CommunityIcon community={community} size={40} radius={12} />
  if (group) {
    return (
      <span className="qv-conv-group">
        {group.map((member, index) => (
          <Avatar key={index} person={member} size={28} decorative />
        ))}
      </span>
    )
  }
  return person && <Avatar person={person} size={40} status={person.status} decorative />
}
