import type { CSSProperties } from 'react'
import { joinClassNames } from '../../joinClassNames'
import './Meter.css'

export type MeterTone = 'normal' | 'warning' | 'danger'

const WARN_AT = 0.8

/** The used share of a scale, from 0 to 1; a scale without room is full. */
export function meterFraction(value: number, max: number, min = 0): number {
  return max > min ? Math.min(1, Math.max(0, (value - min) / (max - min))) : 1
}

export function meterTone(value: number, max: number, warnAt = WARN_AT, min = 0): MeterTone {
  if (value >= max) return 'danger'
  return meterFraction(value, max, min) >= warnAt ? 'warning' : 'normal'
}

export interface MeterProps {
  value: number
  max: number
  min?: number
  /** Shown above the bar; also its accessible name. */
  label?: string
  valueText?: string
  hideLabel?: boolean
  tone?: MeterTone | 'auto'
  /** The share of the scale from which the meter warns. */
  warnAt?: number
  /** A meter warns near its limit; a progress bar does not. */
  kind?: 'meter' | 'progress'
  size?: 'sm' | 'md'
  className?: string
  style?: CSSProperties
}

export function Meter({
  value,
  max,
  min = 0,
  label,
  valueText = `${value} / ${max}`,
  hideLabel = false,
  tone = 'auto',
  warnAt = WARN_AT,
  kind = 'meter',
  size,
  className,
  style,
}: MeterProps) {
  const automatic = kind === 'progress' ? 'normal' : meterTone(value, max, warnAt, min)
  const shown = tone === 'auto' ? automatic : tone
  return (
    <div
      className={joinClassNames('qv-meter', size === 'sm' && 'qv-meter--sm', `is-${shown}`, className)}
      data-tone={shown}
      style={style}
    >
      {!hideLabel && (
        <div className="qv-meter-head" aria-hidden="true">
          <span className="qv-meter-label qv-truncate">{label}</span>
          <span className="qv-meter-value">{valueText}</span>
        </div>
      )}
      {/* biome-ignore lint/a11y/useAriaPropsSupportedByRole: both roles take a name */}
      <div
        className="qv-meter-track"
        role={kind === 'progress' ? 'progressbar' : 'meter'}
        aria-label={label}
        aria-valuenow={Math.min(Math.max(value, min), Math.max(min, max))}
        aria-valuemin={min}
        aria-valuemax={max}
        aria-valuetext={valueText}
      >
        <div
          className="qv-meter-fill"
          style={{ width: `${Math.round(meterFraction(value, max, min) * 1000) / 10}%` }}
        />
      </div>
    </div>
  )
}
