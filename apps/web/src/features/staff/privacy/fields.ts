/** The values of this section's forms, made from the typed texts. */
import { DAY_MS } from '@kelva/contract/durations'
import type { IsoTime } from '@kelva/contract/records'
import { localMinute } from '../../../core/texts/localMinute'

/** Whole days until the instant, including the current one; negative once a whole day has passed. */
export const daysUntil = (instant: IsoTime, now: number): number =>
  // Without the addition the result could be -0.
  Math.ceil((Date.parse(instant) - now) / DAY_MS) + 0

/** A day in the form of date fields, in the user's time zone. */
export const localDay = (date: Date): string => localMinute(date).slice(0, 10)

/** The time of arrival when only the day is known. Undefined without a day. */
export function arrivalOf(day: string, now: Date): IsoTime | undefined {
  if (day === localDay(now)) return now.toISOString()
  const noon = new Date(`${day}T12:00`)
  return Number.isNaN(noon.getTime()) ? undefined : noon.toISOString()
}

/** People type user names with the sign before them. */
export const bareUsername = (typed: string): string => typed.trim().replace(/^@/, '')

export const looksLikeEmail = (address: string): boolean => /\S@\S+\.\S/.test(address)
