/** When cards are due, in the words of the interface and the time zone of the device. */
import type { IsoTime, LocaleCode } from '@kelva/contract/records'
import { localMinute } from '../../../core/texts/localMinute'

const DAY = { day: 'numeric', month: 'short' } as const
const FORMATS = {
  day: DAY,
  dayAndTime: { ...DAY, hour: '2-digit', minute: '2-digit' },
  full: { dateStyle: 'medium', timeStyle: 'short' },
} as const satisfies Record<string, Intl.DateTimeFormatOptions>

// A board has hundreds of dates, and making a formatter costs far more than using one.
const formats = new Map<string, Intl.DateTimeFormat>()

function write(instant: IsoTime, style: keyof typeof FORMATS, language: LocaleCode): string {
  if (Number.isNaN(Date.parse(instant))) return ''
  const key = `${language} ${style}`
  let format = formats.get(key)
  if (!format) {
    format = new Intl.DateTimeFormat(language === 'en' ? 'en-GB' : 'tr-TR', FORMATS[style])
    formats.set(key, format)
  }
  return format.format(new Date(instant))
}

/** The short form on a tile: a card that is due at midnight is due on a day, not at an hour. */
export function formatCardDue(language: LocaleCode, due: IsoTime): string {
  const date = new Date(due)
  const isWholeDay = date.getHours() === 0 && date.getMinutes() === 0
  return write(due, isWholeDay ? 'day' : 'dayAndTime', language)
}

export const formatCardDate = (language: LocaleCode, instant: IsoTime): string => write(instant, 'full', language)

/** An instant as fields for date and time hold it. */
export const toLocalInputValue = (instant: IsoTime | null): string => (instant ? localMinute(new Date(instant)) : '')

export const fromLocalInputValue = (value: string): IsoTime => new Date(value).toISOString()
