/*
 * Supplies a formatter for member and online counts in the current language.
 */
import { useCallback } from 'react'
import { localeTag } from '../../../core/texts/format'
import { useI18nNamespace, useLanguage } from '../../../core/texts/i18n'

/** Returns the function that writes a community's member counts as text. */
export function useInviteCounts() {
  const { t } = useI18nNamespace('community')
  const language = useLanguage()
  // Keeps the same function until the language or t changes.
  return useCallback(
    ({ memberCount, onlineCount }: { memberCount: number; onlineCount: number }) => {
      const grouped = (count: number) => count.toLocaleString(localeTag(language))
      // The count stays a number, while the shown values are grouped text, such as 12,500 in
      // English.
      return t('invite.counts', { count: memberCount, members: grouped(memberCount), online: grouped(onlineCount) })
    },
    [t, language],
  )
}
