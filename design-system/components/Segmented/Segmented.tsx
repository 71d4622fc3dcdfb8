import type { KeyboardEvent, ReactNode } from 'react'
import { useChosenInSight } from '../../chosenInSight'
import type { IconName } from '../../icons'
import { focusItem } from '../../rovingFocus'
import { Icon } from '../Icon/Icon'
import './Segmented.css'

export interface SegmentedOption<T extends string = string> {
  value: T
  label: ReactNode
  icon?: IconName
  disabled?: boolean
}

export interface SegmentedProps<T extends string = string> {
  /** A plain string is both value and label. */
  options: readonly (T | SegmentedOption<T>)[]
  value: T
  onValueChange?: (value: T) => void
  /** The accessible name. */
  label?: string
  /** Arrow keys only lead to an option, and Enter or the space bar chooses it: for choices that take effect at once. */
  arrowsOnlyMove?: boolean
}

/** One of a handful of choices, side by side. */
export function Segmented<T extends string>({
  options,
  value,
  onValueChange,
  label,
  arrowsOnlyMove = false,
}: SegmentedProps<T>) {
  const items = options.map(
    (option): SegmentedOption<T> => (typeof option === 'string' ? { value: option, label: option } : option),
  )
  // If none is chosen, the Tab key leads to the first one.
  const tabStop = items.find((item) => item.value === value) ?? items.find((item) => !item.disabled)
  // An option that joins the others later moves them aside.
  const row = useChosenInSight(`${items.length} ${value}`)

  function onKeyDown(event: KeyboardEvent<HTMLElement>, index: number) {
    if (event.key !== 'ArrowRight' && event.key !== 'ArrowLeft') return
    event.preventDefault()
    const next = (index + (event.key === 'ArrowRight' ? 1 : -1) + items.length) % items.length
    const item = items[next]
    if (!item || item.disabled) return
    if (!arrowsOnlyMove) onValueChange?.(item.value)
    focusItem(event.currentTarget, next)
  }

  return (
    <div ref={row} role="radiogroup" aria-label={label} className="qv-seg">
      {items.map((item, index) => {
        const isOn = item.value === value
        return (
          <button
            key={item.value}
            type="button"
            role="radio"
            aria-checked={isOn}
            disabled={item.disabled}
            tabIndex={item === tabStop ? 0 : -1}
            className={isOn ? 'is-on' : undefined}
            onClick={() => onValueChange?.(item.value)}
            onKeyDown={(event) => onKeyDown(event, index)}
          >
            {item.icon && <Icon name={item.icon} size={16} />}
            {item.label}
          </button>
        )
      })}
    </div>
  )
}
