/** The format of recordings in lists and notices. */
import type { IsoTime, LocaleCode } from '@kelva/contract/records'
import { formatTime, formatTimestampStyle, localeTag } from '../../../core/texts/format'

const SIZE_UNITS = ['B', 'KB', 'MB', 'GB'] as const
const DATE_TIME = {
  day: 'numeric',
  month: 'short',
  year: 'numeric',
  hour: '2-digit',
  minute: '2-digit',
  hourCycle: 'h23',
} as const

/** "5:07", from an hour on "1:05:07". */
export function formatRecordingDuration(ms: number | null): string {
  const seconds = Math.max(0, Math.round((ms ?? 0) / 1000))
  const hours = Math.floor(seconds / 3600)
  const minutes = Math.floor(seconds / 60) % 60
  const twoDigits = (value: number) => String(value).padStart(2, '0')
  return hours > 0
    ? `${hours}:${twoDigits(minutes)}:${twoDigits(seconds % 60)}`
    : `${minutes}:${twoDigits(seconds % 60)}`
}

export function formatRecordingSize(bytes: number | null, locale: LocaleCode): string {
  let size = Math.max(0, bytes ?? 0)
  let unit = 0
  while (size >= 1000 && unit < SIZE_UNITS.length - 1) {
    size /= 1000
    unit += 1
  }
  const number = size.toLocaleString(localeTag(locale), { maximumFractionDigits: unit >= 2 ? 1 : 0 })
  return `${number} ${SIZE_UNITS[unit]}`
}

/** The day with a short month, and the time. */
export function formatRecordingDateTime(time: IsoTime, locale: LocaleCode): string {
  return new Date(time).toLocaleString(localeTag(locale), DATE_TIME)
}

/** Only the day, written out. */
export function formatRecordingDate(time: IsoTime, locale: LocaleCode): string {
  return formatTimestampStyle(Date.parse(time) / 1000, 'D', locale)
}

export function formatRecordingTime(time: IsoTime, locale: LocaleCode): string {
  return formatTime(Date.parse(time), locale)
}
