/*
 * Renders a rail entry as one button with a face, its marks and, for a community, a hover card.
 * The same props feed both the visible marks and the button's accessible name, so the marks are
 * hidden from assistive technology. A community entry is normally wrapped in `CommunityHoverCard`,
 * which shows `RailCommunityTip` in a floating tip; with `preview` the same card is placed inside
 * the button instead. Entries without a community get no card from here.
 */
import type { ComponentPropsWithRef, ReactNode } from 'react'
import { capCount, useFormatCount } from '../../counts'
import type { IconName } from '../../icons'
import { joinClassNames } from '../../joinClassNames'
import { useUiText } from '../../locale'
import type { CommunityView } from '../../views'
import { CommunityStats } from '../CommunityCard/CommunityStats'
import { CommunityIcon } from '../CommunityIcon/CommunityIcon'
import { Count } from '../Count/Count'
import { Icon } from '../Icon/Icon'
import { Verified } from '../Verified/Verified'
import { RailTip, RailTipTiming } from './context'
import './Rail.css'

/**
 * Button attributes not listed here pass through to the `button` element, which is how the reorder
 * handlers and the folder's ARIA state get there.
 */
export interface RailItemProps extends ComponentPropsWithRef<'button'> {
  community?: CommunityView
  icon?: IconName
  /**
   * Used as the name only when there is no `community`, whose own name goes first.
   */
  label?: string
  active?: boolean
  /** Shows the hovered state. */
  hover?: boolean
  /**
   * Gives way to `mentions`: with a number above 0 neither the dot nor its text appears.
   */
  unread?: boolean
  mentions?: number
  /** What the number of `mentions` is read out as. */
  countKey?: 'nav.rail.mentions' | 'nav.rail.unreadCount'
  voice?: boolean
  variant?: 'action' | 'brand' | 'call'
  /** Shows the hover card open and in its place. */
  preview?: boolean
  /** A line for the hover card. */
  lastActivity?: ReactNode
  /**
   * Set to false, it leaves out the floating card; `RailFolder` does so because it brings its own.
   * An explicit `preview` is still shown.
   */
  showPreview?: boolean
  /** The face, in place of the community's icon or the icon. */
  children?: ReactNode
}

/** One entry of the community rail, with its marks and its hover card. */
export function RailItem({
  community,
  icon,
  label = '',
  active = false,
  hover = false,
  unread = false,
  mentions = 0,
  countKey = 'nav.rail.mentions',
  voice = false,
  variant,
  preview = false,
  lastActivity,
  showPreview = true,
  children,
  className,
  type = 'button',
  ...rest
}: RailItemProps) {
  const text = useUiText()
  // Parts that don't apply are `false` and are filtered out before joining. An unread Ada with 120
  // mentions and voice yields three parts: the name, the mentions and the voice text, but no
  // unread text.
  const name = [
    community?.name ?? label,
    unread && !mentions && text('nav.rail.unread'),
    mentions > 0 && text(countKey, { count: mentions }),
    voice && text('nav.rail.inVoice'),
  ]

  // `rest` follows `aria-label` and `aria-current`, so a caller can replace them. `className` is
  // taken out of `rest` and merged, since a plain spread would lose the state classes.
  const button = (
    <button
      type={type}
      aria-label={name.filter(Boolean).join(', ')}
      aria-current={active ? 'page' : undefined}
      {...rest}
      className={joinClassNames(
        'qv-ritem',
        variant && `qv-ritem--${variant}`,
        active && 'is-active',
        hover && 'is-hover',
        className,
      )}
    >
      <span className="qv-ritem-face">
        {children ??
          (community ? (
            <CommunityIcon community={community} size={44} radius={0} />
          ) : (
            icon && <Icon name={icon} size={22} />
          ))}
      </span>
      {unread && !mentions && <span className="qv-ritem-mark qv-ritem-mark--unread" aria-hidden="true" />}
      {mentions > 0 && (
        <span className="qv-ritem-mark qv-ritem-mark--count qv-true-colors" aria-hidden="true">
          <Count>{capCount(mentions)}</Count>
        </span>
      )}
      {voice && (
        <span className="qv-ritem-mark qv-ritem-mark--voice qv-true-colors" aria-hidden="true">
          <Icon name="speaker" size={11} stroke={2.4} />
        </span>
      )}
      {preview && community && (
        <span className="qv-railtip" role="tooltip">
          <RailCommunityTip community={community} lastActivity={lastActivity} />
        </span>
      )}
    </button>
  )

  // A preview already has its card inside the button, so wrapping it as well could show the card
  // twice.
  if (!community || preview || !showPreview) return button
  return (
    <RailTipTiming>
      <CommunityHoverCard community={community} lastActivity={lastActivity}>
        {button}
      </CommunityHoverCard>
    </RailTipTiming>
  )
}

interface RailCommunityTipProps {
  community: CommunityView
  lastActivity?: ReactNode
}

function CommunityHoverCard({ community, lastActivity, children }: RailCommunityTipProps & { children: ReactNode }) {
  const text = useUiText()
  const formatCount = useFormatCount()
  const { onlineCount, memberCount } = community
  // Plain text for the tip's label, without the community's name, which the button already
  // announces. The checks against null keep a count of 0, which is announced, apart from an
  // unknown one. `lastActivity` is included only as a string, because an element can't be joined
  // into text.
  const label = [
    onlineCount != null && text('nav.count.online', { count: formatCount(onlineCount) }),
    memberCount != null && text('nav.count.members', { count: formatCount(memberCount) }),
    typeof lastActivity === 'string' && lastActivity,
  ]
  return (
    <RailTip
      label={label.filter(Boolean).join(', ')}
      content={<RailCommunityTip community={community} lastActivity={lastActivity} />}
    >
      {children}
    </RailTip>
  )
}

/** What the hover card of a community shows. */
export const RailCommunityTip = ({ community, lastActivity }: RailCommunityTipProps) => (
  <>
    <span className="qv-railtip-head">
      <CommunityIcon community={community} size={32} radius={10} />
      <span className="qv-t-h3 qv-truncate">{community.name}</span>
      {community.verified && <Verified size={15} />}
    </span>
    <CommunityStats community={community} texts="nav.count" />
    {lastActivity && (
      <span className="qv-railtip-line">
        <Icon name="activity" size={14} />
        <span className="qv-truncate">{lastActivity}</span>
      </span>
    )}
  </>
)
