/*
 * Draws a person as a row with avatar, name, marks, presence and activity, and optionally lets it
 * be pressed, right-clicked or messaged. Handlers are called with the person, so a list can give
 * the same functions to its rows, and `memo` then skips the rows whose props are unchanged.
 * Whether a row is a list item depends on the context around it. The message button lies inside
 * the pressable row, so the row's handlers have to tell their own events from the button's.
 */
import { roleColorVar } from '@kelva/tokens/roleColors'
import { type CSSProperties, createContext, type KeyboardEvent, type MouseEvent, memo, useContext } from 'react'
import { ACTIVITY_ICONS, activityText } from '../../activity'
import { isFromNestedControl } from '../../clickableRow'
import { joinClassNames } from '../../joinClassNames'
import { useUiText } from '../../locale'
import { isOwnEvent } from '../../ownEvent'
import type { ActivityView, PersonView } from '../../views'
import { Avatar } from '../Avatar/Avatar'
import { Badge } from '../Badge/Badge'
import { Icon } from '../Icon/Icon'
import { PresenceLabel } from '../PresenceDot/PresenceDot'
import { RoleIcon } from '../RoleIcon/RoleIcon'
import { Tooltip } from '../Tooltip/Tooltip'
import './MemberRow.css'

/**
 * A key event has no pointer coordinates, so a handler that places something at the pointer must
 * tell the two apart.
 */
export type PersonEvent = MouseEvent<HTMLElement> | KeyboardEvent<HTMLElement>

/** Set by lists around the rows, which are then their items. */
export const MemberListContext = createContext(false)

export interface MemberRowProps {
  person: PersonView
  /** Shows the hovered state. */
  hover?: boolean
  /**
   * Also announced to assistive technology, through `aria-current`.
   */
  selected?: boolean
  /** Marks the owner of the community. */
  crown?: boolean
  /**
   * Adds the badge but cannot take it away: a person marked as a bot shows it even when this is
   * false.
   */
  bot?: boolean
  onClick?: (person: PersonView, event: PersonEvent) => void
  onContextMenu?: (person: PersonView, event: MouseEvent<HTMLElement>) => void
  onMessage?: (person: PersonView) => void
  /** The place in a long list, from 1; the browser cannot count it, since not every row is rendered. */
  position?: number
  listSize?: number
  className?: string
}

/** One person of a list. Draws itself again only when something about the person has changed. */
export const MemberRow = memo(function MemberRow({
  person,
  hover = false,
  selected = false,
  crown = false,
  bot = person.bot,
  onClick,
  onContextMenu,
  onMessage,
  position,
  listSize,
  className,
}: MemberRowProps) {
  const text = useUiText()
  // False without a list around the row, which then has neither the role of an item nor a place.
  const inList = useContext(MemberListContext)
  const { name, status, activity, roleColor, roleIcon } = person
  const isOffline = status === 'offline'
  // Streaming replaces the status on the avatar and in the label alike.
  const shownStatus = activity?.type === 'streaming' ? 'streaming' : status
  // Undefined without `onClick`: spreading it then adds nothing, and the row takes no keyboard
  // focus.
  const press = onClick && {
    tabIndex: 0,
    onClick(event: MouseEvent<HTMLElement>) {
      // The row holds a button of its own, whose clicks must not count as a press of the row.
      if (isOwnEvent(event) && !isFromNestedControl(event)) onClick(person, event)
    },
    onKeyDown(event: KeyboardEvent<HTMLElement>) {
      // Counts just while the row itself has the focus, so Enter on the message button does not
      // press the row too.
      if (event.target !== event.currentTarget || (event.key !== 'Enter' && event.key !== ' ')) return
      // Space would otherwise scroll the page.
      event.preventDefault()
      onClick(person, event)
    },
  }

  return (
    <div
      {...(inList && { role: 'listitem', 'aria-posinset': position, 'aria-setsize': listSize })}
      aria-current={selected || undefined}
      data-user-id={person.id}
      className={joinClassNames(
        'qv-member',
        hover && 'is-hover',
        selected && 'is-selected',
        isOffline && 'is-offline',
        className,
      )}
      style={{ '--qv-role': roleColorVar(roleColor) } as CSSProperties}
      onContextMenu={onContextMenu && ((event) => onContextMenu(person, event))}
      {...press}
    >
      <Avatar person={person} size={32} status={shownStatus} decorative />
      <div className="qv-member-text">
        <div className="qv-member-name">
          <span className="qv-truncate">{name}</span>
          {roleIcon && <RoleIcon icon={roleIcon} />}
          {crown && (
            <Tooltip content={text('identity.member.owner')}>
              <span className="qv-member-crown" role="img" aria-label={text('identity.member.owner')}>
                <Icon name="owner" size={14} />
              </span>
            </Tooltip>
          )}
          {(bot || person.bot) && <Badge tone="bot">{text('identity.member.bot')}</Badge>}
        </div>
        <div className="qv-member-doing">
          <PresenceLabel status={shownStatus} />
          {!isOffline && activity && <MemberActivityLine activity={activity} />}
        </div>
      </div>
      {onMessage && (
        <Tooltip content={text('identity.member.message', { name })}>
          <button
            type="button"
            className="qv-member-msg"
            aria-label={text('identity.member.message', { name })}
            onClick={(event) => {
              // Keeps the click from the row and from handlers further out.
              event.stopPropagation()
              onMessage(person)
            }}
          >
            <Icon name="messages" size={16} />
          </button>
        </Tooltip>
      )}
    </div>
  )
})

/** What a person is doing, in one line. */
export function MemberActivityLine({ activity }: { activity: ActivityView }) {
  const text = useUiText()
  // A type without an icon shows its text alone.
  const icon = ACTIVITY_ICONS[activity.type]
  return (
    <div className="qv-member-activity">
      {icon && <Icon name={icon} size={13} />}
      <span className="qv-truncate">{activityText(text, activity)}</span>
    </div>
  )
}
