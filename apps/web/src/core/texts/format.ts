/** Instants, durations and numbers as texts. The language is an argument, since some texts are not for this reader. */

import { DAY_MS, HOUR_MS, MINUTE_MS, WEEK_MS } from '@kelva/contract/durations'
import type { LocaleCode } from '@kelva/contract/records'
import { formatCount } from '@kelva/ui/counts'
import { useEffect, useState } from 'react'

const MONTH_MS = 30 * DAY_MS
const YEAR_MS = 365 * DAY_MS
/** Closer than this is "now". */
const NOW_MS = 45_000
const CLOCK_INTERVAL_MS = 30_000

type Instant = number | Date

export type PartOfDay = 'morning' | 'day' | 'evening' | 'night'

const CLOCK = { hour: '2-digit', minute: '2-digit', hourCycle: 'h23' } as const
const LONG_DATE = { day: 'numeric', month: 'long', year: 'numeric' } as const
const DATE_STYLES = {
  time: CLOCK,
  timeWithSeconds: { ...CLOCK, second: '2-digit' },
  numericDate: { day: '2-digit', month: '2-digit', year: 'numeric' },
  longDate: LONG_DATE,
  longDateTime: { ...LONG_DATE, ...CLOCK },
  weekdayDateTime: { weekday: 'long', ...LONG_DATE, ...CLOCK },
  shortDateTime: { dateStyle: 'short', timeStyle: 'short' },
  shortDate: { day: 'numeric', month: 'short' },
  monthYear: { month: 'long', year: 'numeric' },
} as const satisfies Record<string, Intl.DateTimeFormatOptions>

// One of these runs for every message row; making a formatter costs far more than using one.
const dateFormats = new Map<string, Intl.DateTimeFormat>()
const relativeFormats = new Map<string, Intl.RelativeTimeFormat>()

/** The locale in which the platform's formatters write for readers of the language. */
export function localeTag(language: LocaleCode): string {
  return language === 'tr' ? 'tr-TR' : 'en-US'
}

function writeDate(instant: Instant, style: keyof typeof DATE_STYLES, language: LocaleCode, timeZone?: string): string {
  // The platform's formatter throws for a date that is none, which would take the whole screen down.
  if (Number.isNaN(new Date(instant).getTime())) return ''
  const key = `${language} ${style} ${timeZone}`
  let format = dateFormats.get(key)
  if (!format) {
    format = new Intl.DateTimeFormat(localeTag(language), { ...DATE_STYLES[style], timeZone })
    dateFormats.set(key, format)
  }
  return format.format(instant)
}

function startOfDay(instant: Instant): number {
  return new Date(instant).setHours(0, 0, 0, 0)
}

/** The distance of an instant from now, such as five minutes ago or tomorrow. */
export function formatRelativeTime(instant: Instant, now: Instant = Date.now(), language: LocaleCode = 'tr'): string {
  const difference = Number(instant) - Number(now)
  if (Number.isNaN(difference)) return ''
  const distance = Math.abs(difference)
  if (distance < NOW_MS) return language === 'tr' ? 'şimdi' : 'just now'
  let format = relativeFormats.get(language)
  if (!format) {
    format = new Intl.RelativeTimeFormat(localeTag(language), { numeric: 'auto', style: 'short' })
    relativeFormats.set(language, format)
  }
  if (distance < HOUR_MS) return format.format(Math.round(difference / MINUTE_MS), 'minute')
  if (distance < DAY_MS) return format.format(Math.round(difference / HOUR_MS), 'hour')
  if (distance < MONTH_MS) return format.format(Math.round(difference / DAY_MS), 'day')
  if (distance < YEAR_MS) return format.format(Math.round(difference / MONTH_MS), 'month')
  return format.format(Math.round(difference / YEAR_MS), 'year')
}

/** The clock with today or yesterday, else the date and the clock. */
export function formatCalendarDateTime(
  instant: Instant,
  now: Instant = Date.now(),
  language: LocaleCode = 'tr',
): string {
  const today = startOfDay(now)
  const day = startOfDay(instant)
  const clock = formatTime(instant, language)
  if (day === today) return language === 'tr' ? `Bugün ${clock}` : `Today at ${clock}`
  // Not 24 hours earlier: days on which the clocks change are shorter or longer.
  if (day === startOfDay(today - 1)) return language === 'tr' ? `Dün ${clock}` : `Yesterday at ${clock}`
  return `${writeDate(instant, 'numericDate', language)} ${clock}`
}

/** A timestamp of a message in the style that its author chose. */
export function formatTimestampStyle(
  unixSeconds: number,
  style: string,
  language: LocaleCode = 'tr',
  now: number = Date.now(),
): string {
  const instant = unixSeconds * 1000
  switch (style) {
    case 't':
      return formatTime(instant, language)
    case 'T':
      return writeDate(instant, 'timeWithSeconds', language)
    case 'd':
      return writeDate(instant, 'numericDate', language)
    case 'D':
      return writeDate(instant, 'longDate', language)
    case 'F':
      return formatDateTimeLong(instant, language)
    case 'R':
      return formatRelativeTime(instant, now, language)
    default:
      return writeDate(instant, 'longDateTime', language)
  }
}

/** The clock, 24 hours in every language. */
export function formatTime(date: Instant, language: LocaleCode = 'tr'): string {
  return writeDate(date, 'time', language)
}

/** By the device's clock, unless another time zone is named. */
export function formatDateTimeLong(date: Instant, language: LocaleCode = 'tr', timeZone?: string): string {
  return writeDate(date, 'weekdayDateTime', language, timeZone)
}

/** In figures, as the language has them. */
export function formatShortDateTime(date: Instant, language: LocaleCode): string {
  return writeDate(date, 'shortDateTime', language)
}

/** Without the year, and with the name of the month: "15.10" could be a time. */
export function formatShortDate(instant: Instant, language: LocaleCode): string {
  return writeDate(instant, 'shortDate', language)
}

export function formatMonthYear(instant: Instant | string, language: LocaleCode): string {
  return writeDate(new Date(instant), 'monthYear', language)
}

/** How long something lasted; seconds show only under a minute. */
export function formatDurationShort(ms: number, language: LocaleCode = 'tr'): string {
  const [hourWord, minuteWord, secondWord] = language === 'tr' ? ['sa', 'dk', 'sn'] : ['h', 'min', 's']
  const total = Math.max(0, Math.floor(ms / 1000))
  const hours = Math.floor(total / 3600)
  const minutes = Math.floor((total % 3600) / 60)
  if (hours > 0) return minutes > 0 ? `${hours} ${hourWord} ${minutes} ${minuteWord}` : `${hours} ${hourWord}`
  return minutes > 0 ? `${minutes} ${minuteWord}` : `${total} ${secondWord}`
}

/** The age of something in one short unit, and its date after a week. */
export function formatShortAgo(
  instant: number | string,
  now: number = Date.now(),
  language: LocaleCode = 'tr',
): string {
  const time = typeof instant === 'string' ? Date.parse(instant) : instant
  const age = Math.max(0, now - time)
  const turkish = language === 'tr'
  if (age < MINUTE_MS) return turkish ? 'şimdi' : 'now'
  if (age < HOUR_MS) return `${Math.floor(age / MINUTE_MS)} ${turkish ? 'dk' : 'min'}`
  if (age < DAY_MS) return `${Math.floor(age / HOUR_MS)} ${turkish ? 'sa' : 'h'}`
  if (age < WEEK_MS) return `${Math.floor(age / DAY_MS)} ${turkish ? 'gün' : 'd'}`
  return formatShortDate(time, language)
}

/** A place in a film: 0:07:42. */
export function formatPlaybackTime(ms: number): string {
  const total = Math.max(0, Math.floor(ms / 1000)) || 0
  const two = (value: number) => String(value).padStart(2, '0')
  return `${Math.floor(total / 3600)}:${two(Math.floor((total % 3600) / 60))}:${two(total % 60)}`
}

export function partOfDay(date: Date = new Date()): PartOfDay {
  const hour = date.getHours()
  if (hour < 5 || hour >= 23) return 'night'
  if (hour < 12) return 'morning'
  return hour < 18 ? 'day' : 'evening'
}

export function formatCompactNumber(value: number, language: LocaleCode = 'tr'): string {
  return formatCount(localeTag(language), value)
}

/** The current time in milliseconds, renewed at the interval. */
export function useNow(intervalMs: number = CLOCK_INTERVAL_MS): number {
  const [now, setNow] = useState(Date.now)
  useEffect(() => {
    const timer = setInterval(() => setNow(Date.now()), intervalMs)
    return () => clearInterval(timer)
  }, [intervalMs])
  return now
}

/** The same clock, which stops while it is not needed. */
export function useNowWhile(active: boolean, intervalMs: number = CLOCK_INTERVAL_MS): number {
  const [now, setNow] = useState(Date.now)
  useEffect(() => {
    if (!active) return
    setNow(Date.now())
    const timer = setInterval(() => setNow(Date.now()), intervalMs)
    return () => clearInterval(timer)
  }, [active, intervalMs])
  return now
}
