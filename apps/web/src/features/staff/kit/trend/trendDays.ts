import type { LocaleCode } from '@kelva/contract/records'

const LOCALES: Record<LocaleCode, string> = { tr: 'tr-TR', en: 'en-GB' }
const STYLES = {
  short: { day: 'numeric', month: 'short' },
  full: { weekday: 'short', day: 'numeric', month: 'long' },
} as const satisfies Record<string, Intl.DateTimeFormatOptions>

// A chart formats many dates, and creating a formatter takes far longer than using one.
const formats = new Map<string, Intl.DateTimeFormat>()

/** Formats a calendar day, which is the same in every time zone. */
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
