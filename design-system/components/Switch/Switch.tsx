/*
 * Renders a button that acts as a switch and stores nothing: a click reports the opposite of the
 * shown state, and the caller has to pass it back.
 */
import type { ComponentPropsWithRef } from 'react'
import { joinClassNames } from '../../joinClassNames'
import './Switch.css'

export interface SwitchProps extends ComponentPropsWithRef<'button'> {
  checked?: boolean
  /** Another name for `checked`, which wins. */
  on?: boolean
  onCheckedChange?: (checked: boolean) => void
  /** The accessible name; the switch shows no text. */
  label?: string
}

export function Switch({ checked, on = false, onCheckedChange, label, className, ...rest }: SwitchProps) {
  // Only null or undefined falls through to `on`, so an explicit `checked={false}` beats
  // `on={true}`.
  const isOn = checked ?? on
  return (
    <button
      type="button"
      role="switch"
      aria-checked={isOn}
      aria-label={label}
      onClick={() => onCheckedChange?.(!isOn)}
      {...rest}
      className={joinClassNames('qv-switch', isOn && 'is-on', className)}
    />
  )
}
