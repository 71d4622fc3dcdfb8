import type { TFunction } from 'i18next'
import { useI18nNamespace, useLanguage } from '../../core/i18n'
import type { LocaleCode } from '../../core/records'

/** The texts of the settings kit, whatever screen uses it. */
export function useCommunitySettingsI18n(): { t: TFunction; lang: LocaleCode } {
  const { t } = useI18nNamespace('communitySettings')
  return { t, lang: useLanguage() }
}
