import type { LocaleCode } from '@kelva/contract/records'

const LOCALES: Record<LocaleCode, string> = { tr: 'tr-TR', en: 'en-GB' }
const STYLES = {
  short: { day: 'numeric', month: 'short' },
  full: { weekday: 'short', day: 'numeric', month: 'long' },
} as const satisfies Record<string, Intl.DateTimeFormatOptions>

// A chart writes many dates, and making a formatter costs far more than using one.
const formats = new Map<string, Intl.DateTimeFormat>()

/** Writes a calendar day, which is the same one in every time zone. */
export function formatTrendDay(day: string, style: keyof typeof STYLES, language: LocaleCode): string {
  const instant = Date.parse(day)
  if (Number.isNaN(instant)) return day
  const key = `${language} ${style}`
  let format = formats.get(key)
  if (!format) {
    format = new Intl.DateTimeFormat(LOCALES[language], { ...STYLES[style], timeZone: 'UTC' })
    formats.set(key, format)
  }
  return format.format(instant)
}
