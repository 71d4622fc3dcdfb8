/*
 * Draws an icon button with a badge that appears for counts above zero. The badge is hidden from
 * assistive technology, so the button's accessible name has to carry the number instead.
 */
import type { ComponentPropsWithRef } from 'react'
import { capCount } from '../../counts'
import type { IconName } from '../../icons'
import { joinClassNames } from '../../joinClassNames'
import { Icon } from '../Icon/Icon'
import '../Count/Count.css'
import '../IconButton/IconButton.css'
import './CountIconButton.css'

const ICON_SIZES = { sm: 18, md: 20, lg: 22 } as const

export interface CountIconButtonProps extends Omit<ComponentPropsWithRef<'button'>, 'children'> {
  icon: IconName
  label: string
  count?: number
  /** The accessible name while there is something to count. */
  countLabel?: (count: number) => string
  size?: 'sm' | 'md' | 'lg'
  iconSize?: number
  active?: boolean
}

/** An icon button that carries a number in its corner. */
export function CountIconButton({
  icon,
  label,
  count = 0,
  countLabel,
  size = 'md',
  iconSize = ICON_SIZES[size],
  active = false,
  className,
  type = 'button',
  ...rest
}: CountIconButtonProps) {
  // Decides both the badge and the accessible name, so the two cannot disagree. With the label
  // Inbox and a count of 3 the name is "Inbox (3)" unless countLabel gives another; at 0 it is
  // plain "Inbox". The name gets the full count, while the badge shows what capCount returns.
  const counts = count > 0
  return (
    <button
      type={type}
      aria-label={counts ? (countLabel?.(count) ?? `${label} (${count})`) : label}
      title={label}
      {...rest}
      className={joinClassNames(
        'qv-ibtn',
        'qv-ibtn-count',
        size !== 'md' && `qv-ibtn--${size}`,
        active && 'is-active',
        className,
      )}
    >
      <Icon name={icon} size={iconSize} />
      {counts && (
        <span className="qv-count" aria-hidden="true">
          {capCount(count)}
        </span>
      )}
    </button>
  )
}
