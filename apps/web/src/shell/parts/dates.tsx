import { useMemo } from 'react'
import { formatDateTimeLong, formatRelativeTime } from '../../core/texts/format'
import { useCommunitySettingsI18n } from './texts'

type DateInput = Date | string | number

/** Writes dates in the language of the interface: how long ago, and in full. */
export function useDateText(): { rel: (date: DateInput) => string; full: (date: DateInput) => string } {
  const { lang } = useCommunitySettingsI18n()
  return useMemo(
    () => ({
      rel: (date) => formatRelativeTime(new Date(date), Date.now(), lang),
      full: (date) => formatDateTimeLong(new Date(date), lang),
    }),
    [lang],
  )
}

/** How long ago something was, with the full date as its title. */
export function RelativeTime({ date }: { date: DateInput }) {
  const { rel, full } = useDateText()
  // Null for a date that is none, which the platform refuses to write.
  const instant = new Date(date).toJSON() ?? undefined
  return (
    <time dateTime={instant} title={full(date)}>
      {rel(date)}
    </time>
  )
}
