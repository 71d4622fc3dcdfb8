import { formatDate, formatTimeOfDay, isSameDay } from '../../kitFormat'
import type { UiLocale, UiText } from '../../locale'
import type { ImageRef } from '../../views'

const isTomorrow = (date: Date, now: Date) =>
  isSameDay(date, new Date(now.getFullYear(), now.getMonth(), now.getDate() + 1))

/** When an event begins, in the device's time zone: today and tomorrow by name, every other day by its weekday. */
export function eventCardWhen(text: UiText, locale: UiLocale, start: Date, now = new Date()): string {
  const time = formatTimeOfDay(start, locale)
  if (isSameDay(start, now)) return text('cards.event.today', { time })
  if (isTomorrow(start, now)) return text('cards.event.tomorrow', { time })
  return formatDate(start, locale, { weekday: 'long', hour: 'numeric', minute: '2-digit' })
}

/** In the given time zone, or in the device's. */
export const eventDateBadge = (locale: UiLocale, start: Date, timeZone?: string) => ({
  day: formatDate(start, locale, { day: 'numeric', timeZone }),
  month: formatDate(start, locale, { month: 'short', timeZone }).replace(/\.$/, ''),
})

/** What the cover of an event shows: its picture, its scene, or the scene of events without either. */
export function eventCoverImage(event: { coverUrl?: string | null; coverArt?: string | null }): ImageRef {
  if (event.coverUrl) return { src: event.coverUrl, art: null }
  return { src: null, art: event.coverArt || 'nebula' }
}
