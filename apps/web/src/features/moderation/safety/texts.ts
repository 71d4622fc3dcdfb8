import type { TFunction } from 'i18next'
import type { LocaleCode } from '../../../core/records'
import { useI18nNamespace, useLanguage } from '../../../core/texts/i18n'

export function useSafetyI18n(): { t: TFunction; lang: LocaleCode } {
  const { t } = useI18nNamespace('safety')
  return { t, lang: useLanguage() }
}
