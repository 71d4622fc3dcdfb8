import { useLanguage } from '../../../core/texts/i18n'

/** Writes the day of an instant as the language does; nothing for none. */
export function useDayText(): (instant: string | null) => string {
  const locale = useLanguage() === 'en' ? 'en-US' : 'tr-TR'
  return (instant) => (instant ? new Date(instant).toLocaleDateString(locale) : '')
}
