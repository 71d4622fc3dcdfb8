import { MAX_TIMEOUT_MS } from '../../../core/domain/limits'

const MINUTE_MS = 60_000
const UNIT_MS = { m: MINUTE_MS, h: 60 * MINUTE_MS, d: 1440 * MINUTE_MS } as const

export type TimeoutUnit = keyof typeof UNIT_MS
export const TIMEOUT_UNITS = Object.keys(UNIT_MS) as TimeoutUnit[]

/** A typed duration in ms; null unless it is a number between one minute and 28 days. */
export function customTimeoutMs(amount: string, unit: TimeoutUnit): number | null {
  const ms = Number(amount.trim().replace(',', '.') || Number.NaN) * UNIT_MS[unit]
  return ms >= MINUTE_MS && ms <= MAX_TIMEOUT_MS ? Math.round(ms) : null
}
