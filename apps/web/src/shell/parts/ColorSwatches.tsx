import { ACCENT_PALETTE } from '@kelva/contract/limits'
import { roleColorVar } from '@kelva/tokens/roleColors'
import { Icon } from '@kelva/ui/index'
import type { KeyboardEvent } from 'react'
import './colorSwatches.css'

const ACCENTS: readonly (string | null)[] = [null, ...ACCENT_PALETTE]
const STEPS: Partial<Record<string, 1 | -1>> = { ArrowRight: 1, ArrowDown: 1, ArrowLeft: -1, ArrowUp: -1 }

/** Whether one of the accents is the colour. */
export const isSwatch = (color: string | null): boolean => placeOf(color, ACCENTS) >= 0

const placeOf = (color: string | null, colors: readonly (string | null)[]) =>
  colors.findIndex((one) => one?.toUpperCase() === color?.toUpperCase())

export interface ColorSwatchesProps {
  label: string
  /** null is the colour that somebody has without choosing one. */
  value: string | null
  onChange: (color: string | null) => void
  nameOf: (color: string | null) => string
  /** By default the accents that people can give themselves. */
  colors?: readonly (string | null)[]
  disabled?: boolean
}

/** Colours that are chosen with one click. */
export function ColorSwatches({
  label,
  value,
  onChange,
  nameOf,
  colors = ACCENTS,
  disabled = false,
}: ColorSwatchesProps) {
  const index = placeOf(value, colors)

  function step(event: KeyboardEvent<HTMLElement>) {
    const by = STEPS[event.key]
    if (!by) return
    event.preventDefault()
    const next = (Math.max(index, 0) + by + colors.length) % colors.length
    onChange(colors[next] ?? null)
    event.currentTarget.parentElement?.querySelectorAll('button')[next]?.focus()
  }

  return (
    <div role="radiogroup" aria-label={label} className="cs-colors">
      {colors.map((color, place) => {
        const isOn = place === index
        return (
          <button
            key={color}
            type="button"
            role="radio"
            aria-checked={isOn}
            aria-label={nameOf(color)}
            title={nameOf(color)}
            // If the user has a colour of their own, no swatch is chosen, and the Tab key leads to the first one.
            tabIndex={place === Math.max(index, 0) ? 0 : -1}
            disabled={disabled}
            className="cs-color"
            style={{ background: roleColorVar(color) }}
            onClick={() => onChange(color)}
            onKeyDown={step}
          >
            {isOn && <Icon name="check" size={16} stroke={2.6} />}
          </button>
        )
      })}
    </div>
  )
}
