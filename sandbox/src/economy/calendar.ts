/** Days, weeks and months of the economy: they begin at midnight in Istanbul, weeks on Monday. */
import { DAY_MS, HOUR_MS } from '@kelva/contract/durations'
import type { EarnRule } from '@kelva/contract/market'

/** Istanbul keeps the same time all year. */
const ISTANBUL_MS = 3 * HOUR_MS
/** Days from 1 January 1970, a Thursday, to the first Monday. */
const MONDAY = 4

const dayNumber = (at: number) => Math.floor((at + ISTANBUL_MS) / DAY_MS)
const startOfDay = (day: number) => day * DAY_MS - ISTANBUL_MS

/** The day's name, as `2026-10-23`. */
export const dayOf = (at: number): string => new Date(at + ISTANBUL_MS).toISOString().slice(0, 10)

export function periodStart(period: EarnRule['period'], at: number): number {
  const day = dayNumber(at)
  if (period === 'DAY') return startOfDay(day)
  if (period === 'WEEK') return startOfDay(day - ((day - MONDAY) % 7))
  if (period === 'MONTH') return startOfDay(day - Number(dayOf(at).slice(8)) + 1)
  return 0
}
