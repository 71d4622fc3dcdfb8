/*
 * Offers a way back to the newest messages, either as a small pill or as a banner that also
 * reports unread ones. Both forms call onJump from their main button; the component itself scrolls
 * nothing and keeps no state.
 */
import { joinClassNames } from '../../joinClassNames'
import { useUiText } from '../../locale'
import { Icon } from '../Icon/Icon'
import './JumpToPresent.css'

export interface JumpToPresentProps {
  /**
   * The pill uses only onJump and className of the other props.
   */
  variant?: 'pill' | 'banner'
  /** New messages, for the banner. */
  count?: number
  /** There are more than `count`, which nobody has counted. */
  orMore?: boolean
  /** Since when they are unread. */
  since?: string
  onJump?: () => void
  /**
   * Without it the banner has no second button.
   */
  onMarkRead?: () => void
  jumpLabel?: string
  /** Where the banner leads. */
  direction?: 'up' | 'down'
  className?: string
}

export function JumpToPresent({
  variant = 'pill',
  count = 0,
  orMore = false,
  since,
  onJump,
  onMarkRead,
  jumpLabel,
  direction = 'down',
  className,
}: JumpToPresentProps) {
  const text = useUiText()
  if (variant === 'pill') {
    return (
      <button type="button" className={joinClassNames('qv-jump', className)} onClick={onJump}>
        {text('chat.jump.present')}
        <Icon name="arrow-down" size={16} />
      </button>
    )
  }
  // One message has its own wording, but 1 with orMore is written as "1+" in the general one. The
  // status role lets screen readers announce a changed count without interrupting.
  return (
    <div className={joinClassNames('qv-newbar', className)} role="status">
      <button type="button" className="qv-newbar-main" onClick={onJump}>
        <span className="qv-truncate">
          {text(count === 1 && !orMore ? 'chat.jump.newOne' : 'chat.jump.new', { count: orMore ? `${count}+` : count })}
          {since && <span className="qv-newbar-since">{` · ${since}`}</span>}
        </span>
        <span aria-hidden="true">·</span>
        {jumpLabel ?? text('chat.jump.present')}
        <Icon name={`arrow-${direction}`} size={14} />
      </button>
      {onMarkRead && (
        <button type="button" className="qv-newbar-read" onClick={onMarkRead}>
          {text('chat.jump.markRead')}
        </button>
      )}
    </div>
  )
}
