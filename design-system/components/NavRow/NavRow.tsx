/*
 * Lays out an icon, a label and an optional end part inside a `UiLink`, which receives the
 * address, the click handler and the custom link renderer unchanged. The active state is told both
 * by a class and by `aria-current`.
 */
import type { MouseEventHandler, ReactNode } from 'react'
import { capCount } from '../../counts'
import type { IconName } from '../../icons'
import { joinClassNames } from '../../joinClassNames'
import { Count } from '../Count/Count'
import { Icon } from '../Icon/Icon'
import { type RenderLink, UiLink } from '../Link/Link'
import './NavRow.css'

export interface NavRowProps {
  icon: IconName
  label: ReactNode
  active?: boolean
  /** Shows the hovered state. */
  hover?: boolean
  /** Shown at the end of the row, before the count. */
  meta?: ReactNode
  /**
   * Shown only above 0, and shortened by `capCount` first. With a count of 0 and no `meta` the
   * whole end part is left out, not just the number.
   */
  count?: number
  href?: string
  onClick?: MouseEventHandler<HTMLAnchorElement>
  renderLink?: RenderLink
  className?: string
}

/** A destination in a sidebar. */
export const NavRow = ({
  icon,
  label,
  active = false,
  hover = false,
  meta,
  count = 0,
  href,
  onClick,
  renderLink,
  className,
}: NavRowProps) => (
  <UiLink
    href={href}
    renderLink={renderLink}
    onClick={onClick}
    aria-current={active ? 'page' : undefined}
    className={joinClassNames('qv-navrow', active && 'is-active', hover && 'is-hover', className)}
  >
    <Icon name={icon} size={18} />
    <span className="qv-truncate">{label}</span>
    {(meta || count > 0) && (
      <span className="qv-navrow-meta">
        {meta}
        {count > 0 && <Count>{capCount(count)}</Count>}
      </span>
    )}
  </UiLink>
)
