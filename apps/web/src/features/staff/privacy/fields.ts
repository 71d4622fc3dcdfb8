/** What the forms of this section make of what is typed. */
import type { IsoTime } from '@kelva/contract/records'
import { localMinute } from '../../../core/texts/localMinute'

const DAY_MS = 86_400_000

/** Whole days until then, the begun one included; below zero once a whole day has passed. */
export const daysUntil = (instant: IsoTime, now: number): number =>
  // Without the sum it could be a zero that is written with a minus.
  Math.ceil((Date.parse(instant) - now) / DAY_MS) + 0

/** As date fields hold a day: in the person's own time zone. */
export const localDay = (date: Date): string => localMinute(date).slice(0, 10)

/** When something arrived of which only the day is known. Undefined without a day. */
export function arrivalOf(day: string, now: Date): IsoTime | undefined {
  if (day === localDay(now)) return now.toISOString()
  const noon = new Date(`${day}T12:00`)
  return Number.isNaN(noon.getTime()) ? undefined : noon.toISOString()
}

/** People write names with the sign that stands before them. */
export const bareUsername = (typed: string): string => typed.trim().replace(/^@/, '')

export const looksLikeEmail = (address: string): boolean => /\S@\S+\.\S/.test(address)
