import { joinClassNames } from '../../joinClassNames'
import './Slider.css'

export interface SliderProps {
  value?: number
  onValueChange?: (value: number) => void
  min?: number
  max?: number
  step?: number
  /** Pixels, or any CSS width. */
  width?: number | string
  /** The accessible name. */
  label?: string
  disabled?: boolean
  /** The value as assistive technology speaks it. */
  format?: (value: number) => string
}

/** A range control. A transparent native one covers it and gets every pointer and key event. */
export function Slider({
  value = 50,
  onValueChange,
  min = 0,
  max = 100,
  step = 1,
  width = 200,
  label,
  disabled = false,
  format,
}: SliderProps) {
  // The native thumb, which the pointer holds, stays inside the track with its whole width.
  const position = `calc(8px + (100% - 16px) * ${max === min ? 0 : (value - min) / (max - min)})`
  return (
    <div className={joinClassNames('qv-slider', disabled && 'is-disabled')} style={{ width }}>
      <div className="qv-slider-track">
        <div className="qv-slider-fill" style={{ width: position }} />
      </div>
      <div className="qv-slider-thumb" style={{ left: position }} />
      <input
        type="range"
        className="qv-slider-input"
        min={min}
        max={max}
        step={step}
        value={value}
        disabled={disabled}
        readOnly={!onValueChange}
        aria-label={label}
        aria-valuetext={format?.(value)}
        onChange={(event) => onValueChange?.(Number(event.target.value))}
      />
    </div>
  )
}
