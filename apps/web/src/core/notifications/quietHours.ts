/** Whether the user's quiet hours are in force, by the clock of the user's time zone. */
import { type QuietHours, TIME_OF_DAY_PATTERN } from '@kelva/contract/userSettings'
import { knownTimeZone } from '../texts/timeZone'

/** Minutes since midnight of a time such as "23:00"; null for anything else. */
export function timeOfDayMinutes(time: string): number | null {
  if (!TIME_OF_DAY_PATTERN.test(time)) return null
  return Number(time.slice(0, 2)) * 60 + Number(time.slice(3))
}

const clocks = new Map<string, Intl.DateTimeFormat>()

function clockOf(timeZone: string): Intl.DateTimeFormat {
  let clock = clocks.get(timeZone)
  if (!clock) {
    clock = new Intl.DateTimeFormat('en-GB', { hour: '2-digit', minute: '2-digit', hourCycle: 'h23', timeZone })
    clocks.set(timeZone, clock)
  }
  return clock
}

export function zoneMinuteOfDay(instant: Date | number, zone?: string | null): number {
  const parts = clockOf(knownTimeZone(zone)).formatToParts(instant)
  const part = (type: 'hour' | 'minute') => Number(parts.find((candidate) => candidate.type === type)?.value)
  return (part('hour') % 24) * 60 + part('minute')
}

export function inQuietHours(
  quietHours: QuietHours | null | undefined,
  zone: string | null | undefined,
  now: Date | number = Date.now(),
): boolean {
  if (!quietHours?.enabled) return false
  const start = timeOfDayMinutes(quietHours.start)
  const end = timeOfDayMinutes(quietHours.end)
  if (start === null || end === null || start === end) return false
  const minute = zoneMinuteOfDay(now, zone)
  return start < end ? start <= minute && minute < end : minute >= start || minute < end
}
