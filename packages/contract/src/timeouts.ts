/** How long a member may be silenced, in seconds. */
import { MAX_TIMEOUT_SECONDS } from './moderation'

export const MIN_TIMEOUT_SECONDS = 60
export const TIMEOUT_PRESETS = [60, 300, 600, 3600, 86_400, 604_800] as const

const UNIT_SECONDS = { m: 60, h: 3600, d: 86_400 } as const

export type TimeoutUnit = keyof typeof UNIT_SECONDS
export const TIMEOUT_UNITS = Object.keys(UNIT_SECONDS) as TimeoutUnit[]

/** A typed duration in seconds; null unless it is a number between one minute and 28 days. */
export function parseCustomDuration(amount: string, unit: TimeoutUnit): number | null {
  const seconds = Math.round(Number(amount.trim().replace(',', '.') || Number.NaN) * UNIT_SECONDS[unit])
  return seconds >= MIN_TIMEOUT_SECONDS && seconds <= MAX_TIMEOUT_SECONDS ? seconds : null
}
