import type { CSSProperties } from 'react'
import { joinClassNames } from '../../joinClassNames'
import { useUiText } from '../../locale'
import './LevelMeter.css'

export const LEVEL_FLOOR_DB = -100

const clampLevel = (db: number) => Math.min(0, Math.max(LEVEL_FLOOR_DB, db))

/** The place of a level on the meter, in percent with one decimal. */
export const levelPercent = (db: number): number =>
  Math.round((clampLevel(db) - LEVEL_FLOOR_DB) * (1000 / -LEVEL_FLOOR_DB)) / 10

export interface LevelMeterProps {
  /** The level in dBFS. */
  db: number
  /** Where the microphone opens, in dBFS. */
  threshold?: number
  /** The microphone is open. */
  open?: boolean
  /** The accessible name, in place of the meter's own. */
  label?: string
  className?: string
  style?: CSSProperties
}

/** How loud a sound is at this moment. */
export function LevelMeter({ db, threshold, open = false, label, className, style }: LevelMeterProps) {
  const text = useUiText()
  // Adding 0 turns the -0 of a rounded level into 0.
  const level = Math.round(clampLevel(db)) + 0
  return (
    <div
      role="meter"
      aria-label={label ?? text('voice.level.label')}
      aria-valuemin={LEVEL_FLOOR_DB}
      aria-valuemax={0}
      aria-valuenow={level}
      aria-valuetext={text('voice.level.value', { db: level })}
      className={joinClassNames('qv-level', open && 'is-open', className)}
      style={style}
    >
      <div className="qv-level-fill" style={{ width: `${levelPercent(db)}%` }} />
      {threshold !== undefined && <i className="qv-level-mark" style={{ left: `${levelPercent(threshold)}%` }} />}
    </div>
  )
}
