import type { LocaleCode } from '@kelva/contract/records'
import type { TFunction } from 'i18next'
import { useI18nNamespace, useLanguage } from '../../../core/texts/i18n'
import { durationParts } from '../actionRules'

export function useModerationI18n(): { t: TFunction; lang: LocaleCode } {
  const { t } = useI18nNamespace('moderation')
  return { t, lang: useLanguage() }
}

/** Returns a function that writes seconds in the largest unit that divides them. */
export function useDurationText(): (seconds: number) => string {
  const { t } = useModerationI18n()
  return (seconds) => {
    const { unit, count } = durationParts(seconds)
    return t(`duration.${unit}`, { count })
  }
}
