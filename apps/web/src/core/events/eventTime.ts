/**
 * When events take place: wall-clock times of the time zone that the user chose, never of the device. Zones are IANA
 * names, instants leave as ISO texts, and a local value is what a date-and-time field holds: 2027-03-09T20:00.
 */

import { DAY_MS, HOUR_MS, MINUTE_MS } from '@kelva/contract/durations'
import type { IsoTime, LocaleCode, ScheduledEvent } from '@kelva/contract/records'
import { useGatewayStore } from '../realtime/store'
import { localeTag } from '../texts/format'
import { knownTimeZone } from '../texts/timeZone'

type Instant = string | number | Date

interface ZonedParts {
  year: number
  month: number
  day: number
  hour: number
  minute: number
  second: number
}

export interface DayGroup<Event> {
  key: string
  /** The start of its first event. */
  iso: IsoTime
  items: Event[]
}

export interface MonthRange {
  from: IsoTime
  /** The first instant that is no longer in it. */
  to: IsoTime
}

const STYLES = {
  parts: {
    year: 'numeric',
    month: '2-digit',
    day: '2-digit',
    hour: '2-digit',
    minute: '2-digit',
    second: '2-digit',
    hourCycle: 'h23',
  },
  time: { hour: '2-digit', minute: '2-digit', hourCycle: 'h23' },
  weekday: { weekday: 'long' },
  day: { day: 'numeric', month: 'long' },
  shortDay: { day: 'numeric', month: 'short' },
  weekdayAndDay: { weekday: 'long', day: 'numeric', month: 'long' },
  fullDate: { weekday: 'long', day: 'numeric', month: 'long', year: 'numeric' },
} as const satisfies Record<string, Intl.DateTimeFormatOptions>

type Beginning = Pick<ScheduledEvent, 'startsAt' | 'startedAt'>

/** When an event began, or when it is planned to: it may have been started early. */
export const beginningOf = ({ startsAt, startedAt }: Beginning): IsoTime => startedAt ?? startsAt

/** The user's own time zone. */
export const useEventZone = (): string => useGatewayStore((state) => knownTimeZone(state.settings?.timezone))

// These run for every event of every drawn list, and making a formatter costs far more than using one.
const formats = new Map<string, Intl.DateTimeFormat>()

function formatOf(style: keyof typeof STYLES, locale: string, zone: string | undefined): Intl.DateTimeFormat {
  const key = `${style} ${locale} ${zone}`
  let format = formats.get(key)
  if (!format) {
    format = new Intl.DateTimeFormat(locale, { ...STYLES[style], timeZone: knownTimeZone(zone) })
    formats.set(key, format)
  }
  return format
}

/** The platform's formatters throw for a date that is none, which would take all the events down with one. */
const isDate = (instant: Instant) => !Number.isNaN(new Date(instant).getTime())

const write = (instant: Instant, style: keyof typeof STYLES, language: LocaleCode, zone: string | undefined) =>
  isDate(instant) ? formatOf(style, localeTag(language), zone).format(new Date(instant)) : ''

const two = (value: number) => String(value).padStart(2, '0')

// ── Between instants and the clock on the wall ──────────────────────────────────────────────────────────────────────

export function zonedParts(instant: Instant, zone?: string): ZonedParts {
  const parts = { year: 0, month: 0, day: 0, hour: 0, minute: 0, second: 0 }
  if (!isDate(instant)) return parts
  for (const { type, value } of formatOf('parts', 'en-US', zone).formatToParts(new Date(instant))) {
    if (type in parts) parts[type as keyof ZonedParts] = Number(value)
  }
  // Some browsers write midnight as 24.
  parts.hour %= 24
  return parts
}

/** How far the zone is ahead of UTC at that moment. */
export function zoneOffsetMinutes(instant: Instant, zone?: string): number {
  const { year, month, day, hour, minute, second } = zonedParts(instant, zone)
  const seconds = Math.floor(new Date(instant).getTime() / 1000)
  return Math.round((Date.UTC(year, month - 1, day, hour, minute, second) / 1000 - seconds) / 60)
}

export function formatZonedLocal(instant: Instant, zone?: string): string {
  const { hour, minute } = zonedParts(instant, zone)
  return `${zonedDayKey(instant, zone)}T${two(hour)}:${two(minute)}`
}

/** The instant of a local value, or null for any other text. An hour that the zone skips in spring becomes one beside it. */
export function parseZonedLocal(local: string, zone?: string): IsoTime | null {
  const fields = /^(\d{4})-(\d\d)-(\d\d)T(\d\d):(\d\d)$/.exec(local)?.slice(1).map(Number)
  if (!fields) return null
  const [year = 0, month = 0, day = 0, hour = 0, minute = 0] = fields
  const wall = Date.UTC(year, month - 1, day, hour, minute)
  // The zone's offset is only known for an instant: the first guess is good enough to look it up.
  const guess = wall - zoneOffsetMinutes(wall, zone) * MINUTE_MS
  return new Date(wall - zoneOffsetMinutes(guess, zone) * MINUTE_MS).toISOString()
}

/** The local value moved by this many minutes; any other text stays as it is. */
export function shiftZonedLocal(local: string, minutes: number, zone?: string): string {
  const instant = parseZonedLocal(local, zone)
  return instant ? formatZonedLocal(Date.parse(instant) + minutes * MINUTE_MS, zone) : local
}

/** The calendar day there, as in 2027-03-09. */
export function zonedDayKey(instant: Instant, zone?: string): string {
  const { year, month, day } = zonedParts(instant, zone)
  return `${String(year).padStart(4, '0')}-${two(month)}-${two(day)}`
}

export const daysBetweenDayKeys = (from: string, to: string): number =>
  Math.round((Date.parse(to) - Date.parse(from)) / DAY_MS)

/** The first full hour that leaves at least an hour to invite people. */
export function defaultEventStart(now: number = Date.now(), zone?: string): string {
  const soonest = now + HOUR_MS
  const { minute, second } = zonedParts(soonest, zone)
  const hour = `${formatZonedLocal(soonest, zone).slice(0, -2)}00`
  return minute || second ? shiftZonedLocal(hour, 60, zone) : hour
}

/** January is 1. */
export function monthRangeInZone(year: number, month: number, zone?: string): MonthRange {
  const first = (y: number, m: number) => parseZonedLocal(`${String(y).padStart(4, '0')}-${two(m)}-01T00:00`, zone)!
  return { from: first(year, month), to: month === 12 ? first(year + 1, 1) : first(year, month + 1) }
}

/** Events under the days on which they begin. */
export function groupEventsByDay<Event extends Beginning>(events: readonly Event[], zone?: string): DayGroup<Event>[] {
  const groups: DayGroup<Event>[] = []
  for (const event of events.toSorted((a, b) => Date.parse(beginningOf(a)) - Date.parse(beginningOf(b)))) {
    const start = beginningOf(event)
    const key = zonedDayKey(start, zone)
    const last = groups.at(-1)
    if (last?.key === key) last.items.push(event)
    else groups.push({ key, iso: start, items: [event] })
  }
  return groups
}

// ── Texts ───────────────────────────────────────────────────────────────────────────────────────────────────────────

/** The clock, 24 hours in every language. */
export const formatZonedTime = (instant: Instant, language: LocaleCode, zone?: string): string =>
  write(instant, 'time', language, zone)

/** The clock at the end, which brings its date if it is on another day. */
export function formatZonedEnd(start: Instant, end: Instant, language: LocaleCode, zone?: string): string {
  const until = formatZonedTime(end, language, zone)
  if (zonedDayKey(start, zone) === zonedDayKey(end, zone)) return until
  return `${write(end, 'shortDay', language, zone).replace(/\.$/, '')} ${until}`
}

/** From when to when. */
export function formatZonedTimeRange(start: Instant, end: Instant | null, language: LocaleCode, zone?: string): string {
  const from = formatZonedTime(start, language, zone)
  return end === null ? from : `${from} – ${formatZonedEnd(start, end, language, zone)}`
}

/** The whole date with its times and its UTC offset, for people in other time zones. */
export function formatEventDateLine(start: Instant, end: Instant | null, language: LocaleCode, zone?: string): string {
  const offset = zoneOffsetMinutes(start, zone)
  const hours = Math.floor(Math.abs(offset) / 60)
  const minutes = Math.abs(offset) % 60
  const label = `GMT${offset < 0 ? '−' : '+'}${hours}${minutes ? `:${two(minutes)}` : ''}`
  return `${write(start, 'fullDate', language, zone)} · ${formatZonedTimeRange(start, end, language, zone)} (${label})`
}

const NEAR_DAYS: Record<LocaleCode, Partial<Record<number, string>>> = {
  tr: { [-1]: 'Dün', 0: 'Bugün', 1: 'Yarın' },
  en: { [-1]: 'Yesterday', 0: 'Today', 1: 'Tomorrow' },
}

const daysUntil = (instant: Instant, now: Instant, zone: string | undefined) =>
  daysBetweenDayKeys(zonedDayKey(now, zone), zonedDayKey(instant, zone))

/** The heading over the events of a day. */
export function formatDayTitle(instant: Instant, now: Instant, language: LocaleCode, zone?: string): string {
  const near = NEAR_DAYS[language][daysUntil(instant, now, zone)]
  if (near) return near
  const isThisYear = zonedParts(instant, zone).year === zonedParts(now, zone).year
  return write(instant, isThisYear ? 'weekdayAndDay' : 'fullDate', language, zone)
}

/** The short start of an event: today, tomorrow, a weekday of the coming week, or the date, each with the time. */
export function formatEventWhen(instant: Instant, now: Instant, language: LocaleCode = 'tr', zone?: string): string {
  const days = daysUntil(instant, now, zone)
  const day =
    (days >= 0 && NEAR_DAYS[language][days]) ||
    write(instant, days >= 2 && days <= 6 ? 'weekday' : 'day', language, zone)
  return `${day} ${formatZonedTime(instant, language, zone)}`
}
