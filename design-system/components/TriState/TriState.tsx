/*
 * Shows three icon buttons as one radio group whose choice the caller holds. A click or an arrow
 * key reports the new value through `onValueChange`, and the mark moves only when that value comes
 * back as `value`. Only the checked button is in the tab order, so Tab enters the group once and
 * the arrows do the rest.
 */
import type { KeyboardEvent } from 'react'
import { joinClassNames } from '../../joinClassNames'
import { useUiText } from '../../locale'
import { focusItem } from '../../rovingFocus'
import { Icon } from '../Icon/Icon'
import '../Segmented/Segmented.css'
import './TriState.css'

/** In the order in which they are shown. */
export const TRI_STATE_VALUES = ['deny', 'inherit', 'allow'] as const

export type TriStateValue = (typeof TRI_STATE_VALUES)[number]

export interface TriStateProps {
  value: TriStateValue
  onValueChange?: (value: TriStateValue) => void
  /** The accessible name of the group. */
  label?: string
  disabled?: boolean
  /** Texts that replace the usual ones. */
  labels?: Partial<Record<TriStateValue, string>>
  className?: string
}

/**
 * Keys missing here give undefined, which leaves them to the browser.
 */
const STEPS: Record<string, 1 | -1> = { ArrowRight: 1, ArrowDown: 1, ArrowLeft: -1, ArrowUp: -1 }

/** A slash: neither a cross nor a check. */
const InheritMark = () => (
  <svg width={16} height={16} viewBox="0 0 24 24" aria-hidden="true">
    <path d="M9 18.5L15 5.5" fill="none" stroke="currentColor" strokeWidth={1.9} strokeLinecap="round" />
  </svg>
)

const MARKS = {
  deny: <Icon name="close" size={16} />,
  inherit: <InheritMark />,
  allow: <Icon name="check" size={16} />,
}

/** Refused, left to the next rule up, or granted. */
export function TriState({ value, onValueChange, label, disabled = false, labels, className }: TriStateProps) {
  const text = useUiText()

  function onKeyDown(event: KeyboardEvent<HTMLElement>, index: number) {
    const step = STEPS[event.key]
    if (!step || disabled) return
    // Arrow keys would otherwise scroll the page as well.
    event.preventDefault()
    // Adding the length keeps the index from going negative: left from `deny` is (0 - 1 + 3) % 3 =
    // 2, `allow`, and right from `allow` is (2 + 1 + 3) % 3 = 0, `deny`.
    const next = (index + step + TRI_STATE_VALUES.length) % TRI_STATE_VALUES.length
    onValueChange?.(TRI_STATE_VALUES[next]!)
    // Focus follows the choice, since the button being left drops out of the tab order once the
    // new value arrives.
    focusItem(event.currentTarget, next)
  }

  return (
    <div
      role="radiogroup"
      aria-label={label}
      aria-disabled={disabled || undefined}
      className={joinClassNames('qv-seg', 'qv-tri', disabled && 'is-disabled', className)}
    >
      {TRI_STATE_VALUES.map((state, index) => {
        const isOn = state === value
        // `labels` may replace just one text. The name serves as label and title because the
        // button shows only an icon.
        const name = labels?.[state] ?? text(`tristate.${state}`)
        return (
          <button
            key={state}
            type="button"
            role="radio"
            aria-checked={isOn}
            aria-label={name}
            title={name}
            data-v={state}
            disabled={disabled}
            tabIndex={isOn ? 0 : -1}
            className={joinClassNames('qv-tri-opt', isOn && 'is-on')}
            onClick={() => onValueChange?.(state)}
            onKeyDown={(event) => onKeyDown(event, index)}
          >
            {MARKS[state]}
          </button>
        )
      })}
    </div>
  )
}
