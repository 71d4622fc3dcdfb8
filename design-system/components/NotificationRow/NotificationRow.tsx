import { type ReactNode, useId } from 'react'
import { clickableRowProps } from '../../clickableRow'
import type { IconName } from '../../icons'
import { joinClassNames } from '../../joinClassNames'
import { useUiText } from '../../locale'
import type { CommunityView, PersonView } from '../../views'
import { Avatar } from '../Avatar/Avatar'
import { CommunityIcon } from '../CommunityIcon/CommunityIcon'
import { Icon } from '../Icon/Icon'
import './NotificationRow.css'

const PICTURE_SIZE = 36

export interface NotificationRowProps {
  /** Who caused it. */
  person?: PersonView | null
  /** Where it comes from, when nobody caused it. */
  community?: CommunityView | null
  icon?: IconName
  title: ReactNode
  /** The place, in one line. */
  context?: ReactNode
  preview?: string | null
  /** How long ago, in short. */
  time?: string
  /** The full date and time. */
  timeLabel?: string
  unread?: boolean
  /** Buttons under the text. */
  actions?: ReactNode
  /** Shown under the actions, for example an answer being written. */
  children?: ReactNode
  onOpen?: () => void
  className?: string
}

/** One piece of news: who or what it is about, in words, with what can be done with it. */
export function NotificationRow({
  person,
  community,
  icon = 'bell',
  title,
  context,
  preview,
  time,
  timeLabel,
  unread = false,
  actions,
  children,
  onOpen,
  className,
}: NotificationRowProps) {
  const text = useUiText()
  const titleId = useId()
  const picture = person ? (
    <Avatar person={person} size={PICTURE_SIZE} decorative />
  ) : (
    community && <CommunityIcon community={community} size={PICTURE_SIZE} radius={11} />
  )
  return (
    <article
      aria-labelledby={titleId}
      // Takes the focus when the button that had it disappears after its work.
      tabIndex={-1}
      className={joinClassNames('qv-notif', unread && 'is-unread', onOpen && 'is-interactive', className)}
      {...clickableRowProps(onOpen, 'article')}
      // The next button then moves into its place, and the second half of a double click must not press that.
      onClickCapture={(event) => event.detail > 1 && event.stopPropagation()}
    >
      <span className={joinClassNames('qv-notif-face', !picture && 'is-plain')} aria-hidden="true">
        {picture || <Icon name={icon} size={18} />}
        {picture && (
          <span className="qv-notif-kind">
            <Icon name={icon} size={12} stroke={2} />
          </span>
        )}
      </span>
      <div className="qv-notif-body">
        <div className="qv-notif-head">
          <p id={titleId} className="qv-notif-title">
            {unread && <span className="qv-sr">{text('cards.notif.unread')}: </span>}
            {title}
          </p>
          {time && (
            <time className="qv-notif-time" title={timeLabel}>
              {time}
            </time>
          )}
          {unread && <span className="qv-notif-dot" aria-hidden="true" />}
        </div>
        {context && <div className="qv-notif-context qv-truncate">{context}</div>}
        {preview && <p className="qv-notif-preview">{preview}</p>}
        {actions && <div className="qv-notif-actions">{actions}</div>}
        {children}
      </div>
    </article>
  )
}
