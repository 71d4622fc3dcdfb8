import { currentLanguage } from '../texts/i18n'
import { ApiError } from './api'
import { apiErrorText } from './errorTexts'

/**
 * What a failed action is reported with: the server's own words or the text given for it. They are Turkish, unless the
 * answer brings them in both languages, as where a community's rule says why it has blocked a message.
 */
export function actionErrorText(error: unknown, fallback: string): string {
  if (!(error instanceof ApiError)) return fallback
  const language = currentLanguage()
  // That there is no connection is the page's own finding.
  const words = language === 'tr' ? error.message : error.code === 'NETWORK' && apiErrorText(error)
  return error.details?.message?.[language] || words || fallback
}
