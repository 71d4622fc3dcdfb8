import type { LocaleCode } from '@kelva/contract/records'
import type { TFunction } from 'i18next'
import { useI18nNamespace, useLanguage } from '../../../core/texts/i18n'

/** The texts of the staff console, and the language for numbers and the staff's own texts. */
export function useStaffI18n(): { t: TFunction; lang: LocaleCode } {
  const { t } = useI18nNamespace('staff')
  return { t, lang: useLanguage() }
}
