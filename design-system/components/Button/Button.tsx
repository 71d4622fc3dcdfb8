/*
 * Wraps the native button with variants, sizes, icons and a loading state. Native attributes, the
 * ref included, pass through to the element, while the look is expressed in class names. Loading
 * disables the button and marks it as busy, and the label stays in place beside the spinner.
 */
import type { ComponentPropsWithRef } from 'react'
import type { IconName } from '../../icons'
import { joinClassNames } from '../../joinClassNames'
import { Icon } from '../Icon/Icon'
import '../Spinner/Spinner.css'
import './Button.css'

export type ButtonVariant = 'primary' | 'secondary' | 'ghost' | 'danger' | 'danger-ghost' | 'success' | 'accent-soft'

export interface ButtonProps extends ComponentPropsWithRef<'button'> {
  variant?: ButtonVariant
  size?: 'sm' | 'md' | 'lg'
  icon?: IconName
  /**
   * Stays visible while loading, unlike the leading icon.
   */
  iconRight?: IconName
  /** Shows a spinner in place of the icon; the button cannot be pressed meanwhile. */
  loading?: boolean
  /** Full width. */
  block?: boolean
  /** Draws a state without interaction. */
  state?: 'hover' | 'pressed' | 'disabled'
}

/**
 * `type` defaults to 'button' because the native default inside a form is to submit it.
 */
export function Button({
  variant = 'primary',
  size = 'md',
  icon,
  iconRight,
  loading = false,
  block = false,
  state,
  type = 'button',
  disabled = false,
  className,
  children,
  ...rest
}: ButtonProps) {
  // The remaining props are spread first, so they cannot undo the computed `disabled`, `aria-busy`
  // and class. `state` adds a class only: 'disabled' there does not set the native attribute.
  return (
    <button
      {...rest}
      type={type}
      disabled={disabled || loading}
      aria-busy={loading || undefined}
      className={joinClassNames(
        'qv-btn',
        `qv-btn--${variant}`,
        size !== 'md' && `qv-btn--${size}`,
        block && 'qv-btn--block',
        state && `is-${state}`,
        className,
      )}
    >
      {loading ? (
        <span className="qv-spin" aria-hidden="true" />
      ) : (
        icon && <Icon name={icon} size={size === 'sm' ? 16 : 18} />
      )}
      {children}
      {iconRight && <Icon name={iconRight} size={16} />}
    </button>
  )
}
