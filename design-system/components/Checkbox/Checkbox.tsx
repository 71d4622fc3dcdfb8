import { joinClassNames } from '../../joinClassNames'
import { Icon } from '../Icon/Icon'
import './Checkbox.css'

export interface CheckboxProps {
  checked?: boolean
  /** Another name for `checked`, which wins. */
  on?: boolean
  /** Without it the box only shows its state, for rows that handle the click themselves. */
  onCheckedChange?: (checked: boolean) => void
  disabled?: boolean
  /** The accessible name. */
  label?: string
  id?: string
  /** Whether the answer cannot be accepted as it is. */
  invalid?: boolean
}

export function Checkbox({
  checked,
  on = false,
  onCheckedChange,
  disabled = false,
  label,
  id,
  invalid,
}: CheckboxProps) {
  const isOn = checked ?? on
  const toggle = onCheckedChange && !disabled ? () => onCheckedChange(!isOn) : undefined
  return (
    <span
      id={id}
      role="checkbox"
      aria-checked={isOn}
      aria-disabled={disabled || undefined}
      aria-label={label}
      aria-invalid={invalid || undefined}
      className={joinClassNames('qv-check', isOn && 'is-on')}
      tabIndex={toggle ? 0 : undefined}
      {...(toggle && {
        onClick: toggle,
        onKeyDown: (event) => {
          if (event.key !== ' ' && event.key !== 'Enter') return
          event.preventDefault()
          toggle()
        },
      })}
    >
      {isOn && <Icon name="check" size={12} stroke={2.6} />}
    </span>
  )
}
