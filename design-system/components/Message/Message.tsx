/*
 * Lays out one chat message as a focusable article: a gutter with picture or time, a head, the
 * body, the state line, attachments and reactions, and a toolbar on demand. Pointer, focus and an
 * open toolbar menu are tracked separately and combined into `active`, which decides whether the
 * toolbar and the add-reaction button are shown. Callers can force the same look with properties.
 * Texts and times go through the UI locale, so they follow its language and clock.
 */
import { roleColorVar } from '@kelva/tokens/roleColors'
import {
  type ComponentPropsWithRef,
  type CSSProperties,
  type KeyboardEvent,
  type MouseEvent,
  type ReactNode,
  useState,
} from 'react'
import { joinClassNames } from '../../joinClassNames'
import { formatCalendarTime, formatLongDateTime, formatTimeOfDay } from '../../kitFormat'
import { useUiLocale, useUiText } from '../../locale'
import type { PersonView } from '../../views'
import { Avatar } from '../Avatar/Avatar'
import { Badge, type BadgeTone } from '../Badge/Badge'
import { Icon } from '../Icon/Icon'
import { MessageActions, type MessageActionsProps } from '../MessageActions/MessageActions'
import { ReactionBar, type ReactionItem } from '../Reaction/Reaction'
import { ReplyReference, type ReplyReferenceProps } from '../ReplyReference/ReplyReference'
import { RoleIcon } from '../RoleIcon/RoleIcon'
import { Tooltip } from '../Tooltip/Tooltip'
import './Message.css'

export interface MessageProps extends Omit<ComponentPropsWithRef<'article'>, 'title'> {
  author: PersonView
  timestamp: Date
  /**
   * Replaces only the time in the head. The article's accessible name and the gutter of a
   * continued message still use `timestamp`.
   */
  timeLabel?: string
  /** Continues the message before it: no picture, no name. */
  cont?: boolean
  mention?: boolean
  highlight?: boolean
  /** Shows the look under the pointer, with the toolbar. */
  hover?: boolean
  /**
   * Keeps the toolbar mounted without pointer or focus, even when no `actions` are given.
   */
  showActions?: boolean
  edited?: boolean
  /**
   * Has an effect only together with `edited`; it adds the tooltip with the full date.
   */
  editedAt?: Date
  /**
   * Not drawn when `cont` is set.
   */
  reply?: ReplyReferenceProps
  badge?: { label: string; tone?: BadgeTone } | null
  bot?: boolean
  webhook?: boolean
  /**
   * Also becomes a class, for example `is-failed`. Pending marks the article as busy, failed adds
   * the line with the retry and delete buttons, and deleted supplies a text when there are no
   * children.
   */
  state?: 'pending' | 'failed' | 'deleted'
  attachments?: ReactNode
  /**
   * The labels of those marked `mine` are also handed to the toolbar, where they show the matching
   * quick emoji as pressed.
   */
  reactions?: readonly ReactionItem[]
  onToggleReaction?: (key: string) => void
  /**
   * The add button needs this callback, and then appears only while the message is hovered or
   * active.
   */
  onAddReaction?: (chip: HTMLElement) => void
  actions?: MessageActionsProps
  onAuthorClick?: (author: PersonView, event: MouseEvent<HTMLElement> | KeyboardEvent<HTMLElement>) => void
  failedActions?: { onRetry?: () => void; onDelete?: () => void }
  /** Has just arrived. */
  isNew?: boolean
}

/** One message of a conversation. */
export function Message({
  author,
  timestamp,
  timeLabel,
  cont = false,
  mention = false,
  highlight = false,
  hover = false,
  showActions = false,
  edited = false,
  editedAt,
  reply,
  badge,
  bot = false,
  webhook = false,
  state,
  attachments,
  reactions = [],
  onToggleReaction,
  onAddReaction,
  actions,
  onAuthorClick,
  failedActions,
  isNew = false,
  className,
  style,
  children,
  onPointerOver,
  onPointerLeave,
  onFocus,
  onBlur,
  ...rest
}: MessageProps) {
  const text = useUiText()
  const locale = useUiLocale()
  const [hovered, setHovered] = useState(false)
  const [focused, setFocused] = useState(false)
  const [menuOpen, setMenuOpen] = useState(false)
  // `menuOpen` is needed because pointer and focus may both leave the article for the menu.
  // Without it the toolbar would unmount and take its open menu along.
  const active = hovered || focused || menuOpen

  const shortTime = formatTimeOfDay(timestamp, locale)
  // Undefined without `onAuthorClick`, and spreading that adds nothing, so picture and name stay
  // plain. Only the name gets a tab stop, since the picture sits in a gutter hidden from assistive
  // technology.
  const authorButton = onAuthorClick && {
    role: 'button',
    onClick: (event: MouseEvent<HTMLElement>) => onAuthorClick(author, event),
    onKeyDown: (event: KeyboardEvent<HTMLElement>) => {
      if (event.key !== 'Enter' && event.key !== ' ') return
      // A span has no built-in key behaviour, so Enter and Space are handled here, and Space would
      // otherwise scroll the page.
      event.preventDefault()
      onAuthorClick(author, event)
    },
  }
  // Children win over the text for a deleted message. If both are missing the whole text block is
  // left out, and the edited mark with it.
  const body = children || (state === 'deleted' ? text('chat.deleted') : null)

  return (
    <article
      // biome-ignore lint/a11y/noNoninteractiveTabindex: the articles of a feed take the focus
      tabIndex={0}
      aria-label={text('chat.message.label', { name: author.name, time: shortTime })}
      aria-busy={state === 'pending' || undefined}
      {...rest}
      className={joinClassNames(
        'qv-msg',
        cont && 'is-cont',
        mention && 'is-mention',
        highlight && 'is-highlight',
        hover && 'is-hover',
        showActions && 'has-actions',
        state && `is-${state}`,
        isNew && 'is-new',
        className,
      )}
      style={{ '--qv-role': roleColorVar(author.roleColor), ...style } as CSSProperties}
      // Not `onPointerEnter`, which is missed when something above the message disappears under the pointer.
      onPointerOver={(event) => {
        // Handlers of the caller are taken out of `rest` and called first, so they add to the
        // tracking here instead of replacing it.
        onPointerOver?.(event)
        setHovered(true)
      }}
      onPointerLeave={(event) => {
        onPointerLeave?.(event)
        setHovered(false)
      }}
      onFocus={(event) => {
        onFocus?.(event)
        setFocused(true)
      }}
      onBlur={(event) => {
        onBlur?.(event)
        // React's blur event bubbles, so this also runs when the focus moves between two buttons
        // of the message. Only a target outside the article ends the state; a null target, as when
        // the window loses the focus, counts as outside.
        if (!event.currentTarget.contains(event.relatedTarget)) setFocused(false)
      }}
    >
      {reply && !cont && <ReplyReference {...reply} />}
      <div className="qv-msg-gutter" aria-hidden="true">
        {cont ? (
          <time className="qv-msg-time-hover">{shortTime}</time>
        ) : (
          <span className="qv-msg-avatar" {...authorButton}>
            <Avatar person={author} size={40} decorative />
          </span>
        )}
      </div>
      <div className="qv-msg-main">
        {!cont && (
          <div className="qv-msg-head">
            <span className="qv-msg-name" {...authorButton} tabIndex={authorButton && 0}>
              {author.name}
            </span>
            {author.roleIcon && <RoleIcon icon={author.roleIcon} />}
            {bot && (
              <Badge tone="bot" icon="check">
                {text('chat.badge.bot')}
              </Badge>
            )}
            {webhook && <Badge tone="bot">{text('chat.badge.webhook')}</Badge>}
            {badge && <Badge tone={badge.tone}>{badge.label}</Badge>}
            {/* Null, and so no attribute, for a date that is none. */}
            <time className="qv-msg-time" dateTime={timestamp.toJSON()}>
              {timeLabel ?? formatCalendarTime(timestamp, locale, text)}
            </time>
          </div>
        )}
        {body && (
          <div className="qv-msg-text">
            {body}
            {edited && <EditedMark date={editedAt} />}
          </div>
        )}
        {state === 'pending' && <span className="qv-sr">{text('chat.state.pending')}</span>}
        {state === 'failed' && <FailedLine {...failedActions} />}
        {attachments}
        {reactions.length > 0 && (
          <ReactionBar
            items={reactions}
            showAdd={(hover || active) && !!onAddReaction}
            onToggle={onToggleReaction}
            onAdd={onAddReaction}
          />
        )}
      </div>
      {(hover || showActions || (actions && active)) && (
        <MessageActions
          reacted={reactions.flatMap(({ mine, label }) => (mine && label ? [label] : []))}
          {...actions}
          onMenuOpenChange={(open) => {
            // This handler stands after the spread of `actions` and so replaces the caller's,
            // which is why it is called by hand on the next line.
            setMenuOpen(open)
            actions?.onMenuOpenChange?.(open)
          }}
        />
      )}
    </article>
  )
}

/**
 * Without a date there is nothing to explain, so the mark is plain text and adds no tab stop. With
 * one it becomes focusable, so that the keyboard can open the tooltip as well.
 */
function EditedMark({ date }: { date?: Date }) {
  const text = useUiText()
  const locale = useUiLocale()
  const mark = text('chat.edited')
  if (!date) return <span className="qv-msg-edited">{mark}</span>
  return (
    <Tooltip content={text('chat.editedAt', { date: formatLongDateTime(date, locale) })}>
      {/* biome-ignore lint/a11y/noNoninteractiveTabindex: its tooltip opens with the focus */}
      <span className="qv-msg-edited" tabIndex={0}>
        {mark}
      </span>
    </Tooltip>
  )
}

/**
 * Each button appears only when its callback is given, and the dot only between two buttons. With
 * no callbacks the failure text stands alone. The alert role lets screen readers announce it when
 * it appears.
 */
function FailedLine({ onRetry, onDelete }: NonNullable<MessageProps['failedActions']>) {
  const text = useUiText()
  return (
    <div className="qv-msg-failed" role="alert">
      <Icon name="warning" size={14} />
      {text('chat.state.failed')}
      {onRetry && (
        <button type="button" onClick={onRetry}>
          {text('chat.retry')}
        </button>
      )}
      {onRetry && onDelete && <span aria-hidden="true">·</span>}
      {onDelete && (
        <button type="button" onClick={onDelete}>
          {text('chat.delete')}
        </button>
      )}
    </div>
  )
}
