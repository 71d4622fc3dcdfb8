import { ApiError } from '../../../core/api'
import { currentLanguage } from '../../../core/i18n'

/** What a failed action is reported with: the server's own words, which are Turkish, or the text given for it. */
export function actionErrorText(error: unknown, fallback: string): string {
  return (currentLanguage() === 'tr' && error instanceof ApiError && error.message) || fallback
}
