import { currentLanguage } from '../texts/i18n'
import { ApiError } from './api'
import { apiErrorText } from './errorTexts'

/**
 * The text for a failed action: the server's own words, or else the given text. The server's words are Turkish, unless
 * the answer has both languages, as when a community's rule has blocked a message.
 */
export function actionErrorText(error: unknown, fallback: string): string {
  if (!(error instanceof ApiError)) return fallback
  const language = currentLanguage()
  // A missing connection is found by the page itself, which has a text for it in both languages.
  const words = language === 'tr' ? error.message : error.code === 'NETWORK' && apiErrorText(error)
  return error.details?.message?.[language] || words || fallback
}
