import type { LocaleCode } from '@kelva/contract/records'
import type { TFunction } from 'i18next'
import { useI18nNamespace, useLanguage } from '../../../core/texts/i18n'

export function useSafetyI18n(): { t: TFunction; lang: LocaleCode } {
  const { t } = useI18nNamespace('safety')
  return { t, lang: useLanguage() }
}
