import { currentLanguage } from '../texts/i18n'
import { ApiError } from './api'

/**
 * What a failed action is reported with: the server's own words or the text given for it. They are Turkish, unless the
 * answer brings them in both languages, as where a community's rule says why it has blocked a message.
 */
export function actionErrorText(error: unknown, fallback: string): string {
  if (!(error instanceof ApiError)) return fallback
  const language = currentLanguage()
  return error.details?.message?.[language] || (language === 'tr' && error.message) || fallback
}
