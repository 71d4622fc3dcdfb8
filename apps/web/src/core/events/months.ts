/** The weeks of a month as calendars show them: whole ones from Monday on, with days of both neighbouring months. */
import type { LocaleCode } from '@kelva/contract/records'
import { localeTag } from '../texts/format'

export interface MonthGridCell {
  /** As in 2027-03-09. */
  key: string
  /** The day is in the month itself. */
  inMonth: boolean
  day: number
}

/** The days counted from the first of the month, which is 1; the last of the month before is 0. */
function daysOfWeeks(year: number, monthIndex: number): number[] {
  const before = (new Date(Date.UTC(year, monthIndex, 1)).getUTCDay() + 6) % 7
  const length = new Date(Date.UTC(year, monthIndex + 1, 0)).getUTCDate()
  return Array.from({ length: Math.ceil((before + length) / 7) * 7 }, (_, index) => index + 1 - before)
}

/** The days by their names, of no time zone. January is 1. */
export function monthGrid(year: number, month: number): MonthGridCell[] {
  return daysOfWeeks(year, month - 1).map((day) => {
    const date = new Date(Date.UTC(year, month - 1, day))
    return {
      key: date.toISOString().slice(0, 10),
      inMonth: date.getUTCMonth() === month - 1,
      day: date.getUTCDate(),
    }
  })
}

/** The days as midnights of this device, week by week. January is 0, as in dates. */
export function monthWeeks(year: number, monthIndex: number): Date[][] {
  const days = daysOfWeeks(year, monthIndex).map((day) => new Date(year, monthIndex, day))
  return Array.from({ length: days.length / 7 }, (_, week) => days.slice(week * 7, week * 7 + 7))
}

/** The short names over the columns, Monday first. */
export function weekdayNames(language: LocaleCode): string[] {
  const format = new Intl.DateTimeFormat(localeTag(language), { weekday: 'short' })
  // That year began on a Monday.
  return Array.from({ length: 7 }, (_, day) => format.format(new Date(2024, 0, 1 + day)))
}
