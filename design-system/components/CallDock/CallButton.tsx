import type { ComponentPropsWithRef } from 'react'
import type { IconName } from '../../icons'
import { joinClassNames } from '../../joinClassNames'
import { useUiText } from '../../locale'
import { Icon } from '../Icon/Icon'
import type { MenuItems } from '../Menu/entries'
import { Menu } from '../Menu/Menu'
import './CallDock.css'

export interface CallButtonProps extends Omit<ComponentPropsWithRef<'button'>, 'children'> {
  icon: IconName
  /** The accessible name, also shown as the native title. */
  label: string
  state?: 'on' | 'off' | 'leave'
  /** Without it, a button that is `on` counts as pressed. */
  pressed?: boolean
  /** Adds a small button for the choices that belong to this one. */
  caret?: boolean
  caretLabel?: string
  caretMenu?: MenuItems
  /** Opens the choices when there is no menu. */
  onCaret?: () => void
}

/** A round button of a call. */
export function CallButton({
  icon,
  label,
  state,
  pressed = state === 'on' ? true : undefined,
  caret = false,
  caretLabel,
  caretMenu,
  onCaret,
  className,
  ...rest
}: CallButtonProps) {
  const text = useUiText()
  const button = (
    <button
      type="button"
      aria-label={label}
      title={label}
      aria-pressed={pressed}
      {...rest}
      className={joinClassNames('qv-call', state && `is-${state}`, className)}
    >
      <Icon name={icon} size={22} />
    </button>
  )
  if (!caret) return button

  const choices = caretLabel ?? text('voice.dock.device', { label })
  const arrow = (
    <button
      type="button"
      aria-label={choices}
      title={choices}
      className="qv-call-caret"
      onClick={caretMenu ? undefined : onCaret}
    >
      <Icon name="chevron-up" size={14} />
    </button>
  )
  return (
    <span className="qv-call-pair">
      {button}
      {caretMenu ? (
        <Menu items={caretMenu} side="top" align="start" label={choices}>
          {arrow}
        </Menu>
      ) : (
        arrow
      )}
    </span>
  )
}
