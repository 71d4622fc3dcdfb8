import { ApiError } from '../../../core/server/api'
import { currentLanguage } from '../../../core/texts/i18n'

/** What a failed action is reported with: the server's own words, which are Turkish, or the text given for it. */
export function actionErrorText(error: unknown, fallback: string): string {
  return (currentLanguage() === 'tr' && error instanceof ApiError && error.message) || fallback
}
