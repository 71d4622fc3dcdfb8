/*
 * Draws one activity as a row, with a picture in front, the text above its time and an icon at the
 * end; it keeps no state, and onClick is turned into the row's behaviour by clickableRowProps.
 */
import type { ReactNode } from 'react'
import { clickableRowProps } from '../../clickableRow'
import type { IconName } from '../../icons'
import { joinClassNames } from '../../joinClassNames'
import type { CommunityView, PersonView } from '../../views'
import { Avatar } from '../Avatar/Avatar'
import { CommunityIcon } from '../CommunityIcon/CommunityIcon'
import { Icon } from '../Icon/Icon'
import './FeedRow.css'

export interface FeedRowProps {
  /** The person who did it; without one the community's picture is shown, and without both the icon. */
  person?: PersonView | null
  /**
   * Used only when there is no person; with both given, the person's avatar is shown and the
   * community is not.
   */
  community?: CommunityView | null
  text: ReactNode
  time: string
  /**
   * Shown at the end of each row, and a second time in the tile in front when neither a person nor
   * a community is given.
   */
  icon: IconName
  onClick?: () => void
  className?: string
}

/** One line of what friends have been doing. */
export function FeedRow({ person, community, text, time, icon, onClick, className }: FeedRowProps) {
  // All three kinds of picture stand in the same place, and the avatar and the community icon
  // share the size 32, so texts line up between those rows.
  return (
    <div className={joinClassNames('qv-feed', className)} {...clickableRowProps(onClick)}>
      {person ? (
        <Avatar person={person} size={32} decorative />
      ) : community ? (
        <CommunityIcon community={community} size={32} radius={10} />
      ) : (
        <span className="qv-feed-tile">
          <Icon name={icon} size={16} />
        </span>
      )}
      <div className="qv-feed-text">
        <div className="qv-t-sm">{text}</div>
        <div className="qv-t-caption qv-c-3">{time}</div>
      </div>
      <Icon name={icon} size={15} />
    </div>
  )
}
