import { useI18nNamespace } from '../../../core/texts/i18n'

const MINUTE_S = 60
const HOUR_S = 3600

/** How often the user may write, as a text; null without slow mode. */
export function useSlowmodeLabel(seconds: number): string | null {
  const { t } = useI18nNamespace('chat')
  if (seconds <= 0) return null
  if (seconds < MINUTE_S) return t('slowmode.seconds', { n: seconds })
  if (seconds < HOUR_S) return t('slowmode.minutes', { n: Math.round(seconds / MINUTE_S) })
  return t('slowmode.hours', { n: Math.round(seconds / HOUR_S) })
}
