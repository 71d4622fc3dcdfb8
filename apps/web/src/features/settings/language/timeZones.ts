/** Time zones: the ones to choose from, and the time in one of them. */

import type { LocaleCode } from '@kelva/contract/records'
import { localeTag } from '../../../core/texts/format'

/** For browsers without a list of their own. */
const TIME_ZONE_FALLBACK = [
  'Europe/Istanbul',
  'Europe/London',
  'Europe/Berlin',
  'Europe/Moscow',
  'Asia/Dubai',
  'Asia/Tokyo',
  'America/New_York',
  'America/Los_Angeles',
  'UTC',
]

/** Every zone to choose from, always including the saved one, even when this browser does not know it. */
export function timeZones(saved: string): string[] {
  const known = Intl.supportedValuesOf?.('timeZone') ?? TIME_ZONE_FALLBACK
  return [...new Set([...known, saved, 'UTC'])].sort()
}

/** The moment in the application's format with these settings. */
export function formatSample(instant: Date | number, language: LocaleCode, hour24: boolean, zone: string): string {
  const format = (timeZone?: string) =>
    new Intl.DateTimeFormat(localeTag(language), {
      dateStyle: 'full',
      timeStyle: 'short',
      hourCycle: hour24 ? 'h23' : 'h12',
      timeZone,
    }).format(instant)
  try {
    return format(zone)
  } catch {
    return format()
  }
}
