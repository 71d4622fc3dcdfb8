import type { ComponentPropsWithRef, KeyboardEvent, MouseEvent } from 'react'
import type { IconName } from '../../icons'
import { joinClassNames } from '../../joinClassNames'
import { Icon } from '../Icon/Icon'
import './Chip.css'

export interface ChipProps extends ComponentPropsWithRef<'span'> {
  selected?: boolean
  icon?: IconName
  /** A function removes the chip; `true` only shows the close mark. */
  onRemove?: (() => void) | boolean
  /** A small label that cannot be pressed. */
  tag?: boolean
  disabled?: boolean
}

export function Chip({
  selected = false,
  icon,
  onRemove,
  tag = false,
  disabled = false,
  onClick,
  className,
  children,
  ...rest
}: ChipProps) {
  const remove = typeof onRemove === 'function' ? onRemove : undefined
  const interactive = !tag && Boolean(onClick || remove)

  function activate(event: MouseEvent<HTMLSpanElement>) {
    if (disabled) return
    if (onClick) onClick(event)
    else remove?.()
  }

  function onKeyDown(event: KeyboardEvent<HTMLElement>) {
    if (event.key === 'Enter' || event.key === ' ') {
      event.preventDefault()
      // A click like that of a button, since the chip may be what opens a menu or a popover.
      event.currentTarget.click()
    } else if (remove && !disabled && (event.key === 'Backspace' || event.key === 'Delete')) {
      event.preventDefault()
      remove()
    }
  }

  return (
    <span
      {...(interactive && {
        role: 'button',
        tabIndex: disabled ? -1 : 0,
        'aria-pressed': onClick ? selected : undefined,
        'aria-disabled': disabled || undefined,
        onClick: activate,
        onKeyDown,
      })}
      {...rest}
      className={joinClassNames('qv-chip', tag && 'qv-chip--tag', selected && 'is-selected', className)}
    >
      {icon && <Icon name={icon} size={14} />}
      {children}
      {onRemove && <Icon name="close" size={14} className="qv-chip-x" />}
    </span>
  )
}
