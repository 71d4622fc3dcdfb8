/*
 * A controlled group of radio rows built from buttons, with the keyboard behaviour that native
 * radios would bring. Only one row is in the tab order; arrow keys move from there, choosing and
 * focusing the next enabled option in one step. The choice itself changes only when the caller
 * passes a new value after onValueChange.
 */
import { type KeyboardEvent, type ReactNode, useId } from 'react'
import { joinClassNames } from '../../joinClassNames'
import { focusItem } from '../../rovingFocus'
import { RadioMark } from './RadioMark'
import './RadioGroup.css'

export interface RadioOption<T extends string = string> {
  /**
   * Identifies the option and serves as its React key, so it must be unique within the group.
   */
  value: T
  label: ReactNode
  description?: ReactNode
  disabled?: boolean
}

export interface RadioGroupProps<T extends string = string> {
  /**
   * With null, undefined or a value that matches no option, no row is checked.
   */
  value: T | null | undefined
  onValueChange?: (value: T) => void
  options: readonly RadioOption<T>[]
  /** The accessible name of the group. */
  label?: string
  required?: boolean
  /** Shown above the options, since these may be many, and marks the group invalid. */
  error?: ReactNode
  className?: string
}

const STEPS: Record<string, 1 | -1> = { ArrowDown: 1, ArrowRight: 1, ArrowUp: -1, ArrowLeft: -1 }

export function RadioGroup<T extends string>({
  value,
  onValueChange,
  options,
  label,
  required,
  error,
  className,
}: RadioGroupProps<T>) {
  const errorId = useId()

  function onKeyDown(event: KeyboardEvent<HTMLElement>) {
    const step = STEPS[event.key]
    if (!step) return
    // Keeps the arrow keys from scrolling the page.
    event.preventDefault()
    const enabled = options.filter((option) => !option.disabled)
    const from = enabled.findIndex((option) => option.value === value)
    // Wraps around at both ends. With three enabled options, down from the last gives (2 + 1 + 3)
    // % 3 = 0. If the value is not among them, from is -1: down gives (-1 + 1 + 3) % 3 = 0, the
    // first, and up starts from 0 instead and gives (0 - 1 + 3) % 3 = 2, the last.
    const next = enabled[(Math.max(from, step === 1 ? -1 : 0) + step + enabled.length) % enabled.length]
    // With no enabled option the remainder by 0 is NaN, and next is undefined.
    if (!next) return
    onValueChange?.(next.value)
    // The index counts all options, disabled ones included, because each of them has a row.
    focusItem(event.currentTarget, options.indexOf(next))
  }

  // If none of the options is chosen, the Tab key leads to the first one.
  const tabStop = options.find((option) => option.value === value) ?? options.find((option) => !option.disabled)
  return (
    <div
      role="radiogroup"
      aria-label={label}
      aria-required={required}
      aria-invalid={error ? true : undefined}
      aria-describedby={error ? errorId : undefined}
      className={joinClassNames('qv-radiogroup', Boolean(error) && 'is-invalid', className)}
    >
      {options.map((option) => {
        const isOn = option.value === value
        return (
          <button
            key={option.value}
            type="button"
            role="radio"
            aria-checked={isOn}
            disabled={option.disabled}
            tabIndex={option === tabStop ? 0 : -1}
            className={joinClassNames('qv-radiorow', isOn && 'is-on')}
            onClick={() => onValueChange?.(option.value)}
            onKeyDown={onKeyDown}
          >
            <RadioMark on={isOn} />
            <span className="qv-radiorow-text">
              <span>{option.label}</span>
              {option.description && <span className="qv-t-caption qv-c-3">{option.description}</span>}
            </span>
          </button>
        )
      })}
      {error && (
        <div id={errorId} role="alert" className="qv-radiogroup-error">
          {error}
        </div>
      )}
    </div>
  )
}
