import type { LocaleCode } from '@kelva/contract/records'
import type { TFunction } from 'i18next'
import { useI18nNamespace, useLanguage } from '../../core/texts/i18n'

/** The texts of the settings kit, whatever screen uses it. */
export function useCommunitySettingsI18n(): { t: TFunction; lang: LocaleCode } {
  const { t } = useI18nNamespace('communitySettings')
  return { t, lang: useLanguage() }
}
