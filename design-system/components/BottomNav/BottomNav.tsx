/*
 * Renders a row of navigation links, each with an icon or avatar, a mark for news and a visible
 * label. Which item is active comes from the caller; the component keeps no state. The icon and
 * its mark are hidden from assistive technology, so a count is spoken only if the caller puts it
 * into `ariaLabel`.
 */
import type { ReactNode } from 'react'
import { capCount } from '../../counts'
import type { IconName } from '../../icons'
import { joinClassNames } from '../../joinClassNames'
import { Count } from '../Count/Count'
import { Icon } from '../Icon/Icon'
import { UiLink } from '../Link/Link'
import './BottomNav.css'

export interface BottomNavItem {
  /**
   * Serves as the React key, so it must be unique among the items, and is exposed as `data-tab`.
   */
  id: string
  href: string
  label: string
  /**
   * Replaces the visible label as the link's accessible name.
   */
  ariaLabel?: string
  icon: IconName
  /** Drawn instead of the icon. */
  avatar?: ReactNode
  count?: number
  /**
   * Shown only when there is no count to show.
   */
  dot?: boolean
  active?: boolean
}

export interface BottomNavProps {
  items: readonly BottomNavItem[]
  /** The accessible name of the navigation. */
  label?: string
  className?: string
  /** Rendered in the page instead of at the window's edge. */
  preview?: boolean
}

function Mark({ count, dot }: Pick<BottomNavItem, 'count' | 'dot'>) {
  // A count of 0 is falsy and falls through to the dot, so no zero is drawn. With a count of 3 and
  // `dot` set, only the 3 appears.
  if (count) return <Count>{capCount(count)}</Count>
  return dot ? <span className="qv-bottomnav-dot" /> : null
}

/** The tab bar at the bottom edge of phone layouts. */
export const BottomNav = ({ items, label, className, preview = false }: BottomNavProps) => (
  <nav aria-label={label} className={joinClassNames('qv-bottomnav', preview && 'qv-bottomnav--preview', className)}>
    {items.map((item) => (
      <UiLink
        key={item.id}
        href={item.href}
        className={joinClassNames('qv-bottomnav-item', item.active && 'is-active')}
        aria-current={item.active ? 'page' : undefined}
        aria-label={item.ariaLabel}
        data-tab={item.id}
      >
        <span className="qv-bottomnav-icon" aria-hidden="true">
          {item.avatar ?? <Icon name={item.icon} size={22} />}
          <Mark count={item.count} dot={item.dot} />
        </span>
        <span className="qv-bottomnav-label qv-truncate">{item.label}</span>
      </UiLink>
    ))}
  </nav>
)
