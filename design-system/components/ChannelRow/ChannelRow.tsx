/*
 * Renders a channel as a link with an icon and name, followed by a mention count, action buttons
 * and any extra content. These are siblings of the link, since buttons must not sit inside an
 * anchor. State that sighted users read from icons, styles and the count is gathered into a
 * visually hidden phrase within the link. The row holds no state of its own.
 */
import type { CSSProperties, MouseEvent, MouseEventHandler, ReactNode, Ref } from 'react'
import { capCount } from '../../counts'
import type { IconName } from '../../icons'
import { joinClassNames } from '../../joinClassNames'
import { useUiText } from '../../locale'
import { Count } from '../Count/Count'
import { Icon } from '../Icon/Icon'
import { IconButton } from '../IconButton/IconButton'
import { type RenderLink, UiLink } from '../Link/Link'
import './ChannelRow.css'

export type ChannelRowType = 'text' | 'voice' | 'forum' | 'announcement' | 'stage' | 'private'

/**
 * `satisfies` makes a missing channel type a compile error, while `as const` keeps the exact icon
 * names.
 */
export const CHANNEL_ROW_ICONS = {
  text: 'text-channel',
  voice: 'voice-channel',
  forum: 'forum',
  announcement: 'announcement',
  stage: 'stage',
  private: 'private-channel',
} as const satisfies Record<ChannelRowType, IconName>

export interface ChannelRowProps {
  type?: ChannelRowType
  name: string
  active?: boolean
  /** Shows the hovered state. */
  hover?: boolean
  unread?: boolean
  /**
   * Any number above 0 shows the count, even on the active row, and replaces the spoken word for
   * unread.
   */
  mentions?: number
  muted?: boolean
  href?: string
  /**
   * Receives clicks on the link only, not on the action buttons or the rest of the row.
   */
  onClick?: MouseEventHandler<HTMLAnchorElement>
  renderLink?: RenderLink
  linkRef?: Ref<HTMLAnchorElement>
  /**
   * Each of the two actions gets its button only when its callback is given.
   */
  onInvite?: () => void
  onSettings?: () => void
  /**
   * Set on the whole row, so it also answers over the count and the action buttons.
   */
  onContextMenu?: MouseEventHandler<HTMLElement>
  className?: string
  style?: CSSProperties
  /** Shown at the end of the row. */
  children?: ReactNode
}

/** One channel in a sidebar. */
export function ChannelRow({
  type = 'text',
  name,
  active = false,
  hover = false,
  unread = false,
  mentions = 0,
  muted = false,
  href,
  onClick,
  renderLink,
  linkRef,
  onInvite,
  onSettings,
  onContextMenu,
  className,
  style,
  children,
}: ChannelRowProps) {
  const text = useUiText()
  // The open channel is never marked as unread, whatever `unread` says.
  const showsUnread = unread && !active
  // Without actions the row gets the class `is-plain` and no container for buttons.
  const hasActions = Boolean(onInvite || onSettings)
  // Conditions that fail leave false, which the filter removes. An unread voice channel without
  // mentions yields two entries, its type and the unread word; with 3 mentions, the type and the
  // mention text. A plain text channel with nothing to report yields none, and the hidden phrase
  // is left out. The count here is the full number, while the visible one goes through `capCount`.
  const spoken = [
    type !== 'text' && text(`nav.channel.type.${type}`),
    showsUnread && mentions === 0 && text('nav.channel.unread'),
    mentions > 0 && text('nav.channel.mentions', { count: mentions }),
    muted && text('nav.channel.muted'),
  ].filter(Boolean)
  // Wraps an action so that its click does not also reach handlers on elements around the row. The
  // action is called without the event.
  const act = (action: () => void) => (event: MouseEvent) => {
    event.stopPropagation()
    action()
  }

  return (
    <div
      className={joinClassNames(
        'qv-chan',
        active && 'is-active',
        hover && 'is-hover',
        showsUnread && 'is-unread',
        muted && 'is-muted',
        !hasActions && 'is-plain',
        className,
      )}
      style={style}
      onContextMenu={onContextMenu}
    >
      <UiLink
        ref={linkRef}
        href={href}
        renderLink={renderLink}
        onClick={onClick}
        aria-current={active ? 'page' : undefined}
        className="qv-chan-link"
      >
        <Icon name={CHANNEL_ROW_ICONS[type] ?? 'text-channel'} size={18} />
        <span className="qv-truncate">{name}</span>
        {spoken.length > 0 && <span className="qv-sr">{`, ${spoken.join(', ')}`}</span>}
      </UiLink>
      {mentions > 0 && (
        <span className="qv-chan-count" aria-hidden="true">
          <Count>{capCount(mentions)}</Count>
        </span>
      )}
      {/* The row's menu has them too. As stops of the Tab key they would triple the way through the list. */}
      {hasActions && (
        <span className="qv-chan-acts">
          {onInvite && (
            <IconButton
              icon="invite"
              label={`${text('nav.channel.invite')}: ${name}`}
              tabIndex={-1}
              size="sm"
              iconSize={15}
              onClick={act(onInvite)}
            />
          )}
          {onSettings && (
            <IconButton
              icon="settings"
              label={`${text('nav.channel.settings')}: ${name}`}
              tabIndex={-1}
              size="sm"
              iconSize={15}
              onClick={act(onSettings)}
            />
          )}
        </span>
      )}
      {children}
    </div>
  )
}
