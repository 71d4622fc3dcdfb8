/** Time zones: which can be chosen, and how a moment reads in one. */

import type { LocaleCode } from '@kelva/contract/records'
import { localeTag } from '../../../core/texts/format'

/** For browsers that cannot list theirs. */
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

/** Every zone to choose from. The saved one is always there, even when this browser does not know it. */
export function timeZones(saved: string): string[] {
  const known = Intl.supportedValuesOf?.('timeZone') ?? TIME_ZONE_FALLBACK
  return [...new Set([...known, saved, 'UTC'])].sort()
}

/** The moment as the application writes it for these choices. */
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
