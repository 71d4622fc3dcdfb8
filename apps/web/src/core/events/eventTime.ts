/** When events take place, in the time zone that the user chose. */

import { DEFAULT_TIME_ZONE } from '../account/settings'
import type { LocaleCode } from '../records'
import { localeTag } from '../texts/format'

const DAY_MS = 86_400_000

// These run for every event of a list, and making a formatter costs far more than using one.
const formats = new Map<string, Intl.DateTimeFormat>()

function format(instant: Date, locale: string, timeZone: string, options: Intl.DateTimeFormatOptions): string {
  const key = [locale, timeZone, ...Object.keys(options)].join()
  let made = formats.get(key)
  if (!made) {
    made = new Intl.DateTimeFormat(locale, { ...options, timeZone })
    formats.set(key, made)
  }
  return made.format(instant)
}

/** Midnight of the instant's calendar day as if the zone were UTC: two of them lie whole days apart. */
const calendarDay = (instant: Date, timeZone: string) =>
  Date.parse(format(instant, 'en-CA', timeZone, { year: 'numeric', month: '2-digit', day: '2-digit' }))

/** The short start of an event: today, tomorrow, a weekday of the coming week, or the date, each with the time. */
export function formatEventWhen(
  start: string | number,
  now: number,
  language: LocaleCode = 'tr',
  timeZone: string = DEFAULT_TIME_ZONE,
): string {
  const locale = localeTag(language)
  const instant = new Date(start)
  const time = format(instant, locale, timeZone, { hour: '2-digit', minute: '2-digit', hourCycle: 'h23' })
  const days = Math.round((calendarDay(instant, timeZone) - calendarDay(new Date(now), timeZone)) / DAY_MS)
  const words = language === 'en' ? ['Today', 'Tomorrow'] : ['Bugün', 'Yarın']
  const day =
    words[days] ??
    (days >= 2 && days <= 6
      ? format(instant, locale, timeZone, { weekday: 'long' })
      : format(instant, locale, timeZone, { day: 'numeric', month: 'long' }))
  return `${day} ${time}`
}
