import { useLanguage } from '../../../core/texts/i18n'

/** Returns a function that writes the day of an instant in the user's language; empty without an instant. */
export function useDayText(): (instant: string | null) => string {
  const locale = useLanguage() === 'en' ? 'en-US' : 'tr-TR'
  return (instant) => (instant ? new Date(instant).toLocaleDateString(locale) : '')
}
