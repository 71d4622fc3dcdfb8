import type { IsoTime, LocaleCode } from '@kelva/contract/records'
import { localeTag } from '../../../core/texts/format'

/** The platform has no older data. As the `min` of a date field it refuses years typed with two digits. */
export const FIRST_DAY = '2000-01-01'

/** Shown instead of a missing number. */
export const MISSING = '—'

const BYTE_UNITS = ['B', 'KB', 'MB', 'GB', 'TB'] as const

// Tables have thousands of numbers, and creating a format takes far longer than using one.
const NUMBERS: Record<LocaleCode, Intl.NumberFormat> = {
  tr: new Intl.NumberFormat(localeTag('tr')),
  en: new Intl.NumberFormat(localeTag('en')),
}

export const formatStaffNumber = (value: number | null | undefined, language: LocaleCode): string =>
  value == null ? MISSING : NUMBERS[language].format(value)

export function formatStaffBytes(bytes: number | null | undefined, language: LocaleCode): string {
  if (bytes == null) return MISSING
  let amount = bytes
  let unit = 0
  while (amount >= 1024 && unit < BYTE_UNITS.length - 1) {
    amount /= 1024
    unit += 1
  }
  const text = amount.toLocaleString(localeTag(language), { maximumFractionDigits: unit === 0 ? 0 : 1 })
  return `${text} ${BYTE_UNITS[unit]}`
}

/** Short, as `23 Oct 2026`. */
export const formatStaffDate = (date: IsoTime, language: LocaleCode): string =>
  new Date(date).toLocaleDateString(language === 'en' ? 'en-GB' : 'tr-TR', {
    day: 'numeric',
    month: 'short',
    year: 'numeric',
  })

/** The date as text, with the time. */
export const formatStaffDateTime = (
  date: IsoTime | null | undefined,
  language: LocaleCode,
  dateStyle: 'long' | 'medium' = 'long',
): string =>
  date
    ? new Date(date).toLocaleString(language === 'en' ? 'en-GB' : 'tr-TR', { dateStyle, timeStyle: 'short' })
    : MISSING
