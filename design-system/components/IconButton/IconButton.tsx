import type { ComponentPropsWithRef } from 'react'
import type { IconName } from '../../icons'
import { joinClassNames } from '../../joinClassNames'
import { Icon } from '../Icon/Icon'
import './IconButton.css'

const ICON_SIZES = { sm: 18, md: 20, lg: 22 } as const

export interface IconButtonProps extends Omit<ComponentPropsWithRef<'button'>, 'children'> {
  icon: IconName
  /** The accessible name, also shown as the native title. */
  label: string
  /** Turn off inside a `Tooltip`, which would otherwise show a second hint. */
  nativeTitle?: boolean
  size?: 'sm' | 'md' | 'lg'
  iconSize?: number
  round?: boolean
  /** Makes the button a toggle: its value is announced as the pressed state. */
  active?: boolean
  danger?: boolean
  state?: 'hover' | 'pressed' | 'disabled'
  /** A small mark in the corner. */
  dot?: boolean
}

export function IconButton({
  icon,
  label,
  nativeTitle = true,
  size = 'md',
  iconSize = ICON_SIZES[size],
  round = false,
  active,
  danger = false,
  state,
  dot = false,
  type = 'button',
  className,
  ...rest
}: IconButtonProps) {
  return (
    <button
      type={type}
      aria-label={label}
      title={nativeTitle ? label : undefined}
      aria-pressed={active}
      {...rest}
      className={joinClassNames(
        'qv-ibtn',
        size !== 'md' && `qv-ibtn--${size}`,
        round && 'qv-ibtn--round',
        active && 'is-active',
        danger && 'is-danger',
        state && `is-${state}`,
        className,
      )}
    >
      <Icon name={icon} size={iconSize} />
      {dot && <span className="qv-dot-badge" aria-hidden="true" />}
    </button>
  )
}
