/** The language of the interface, for code that runs without its texts, or before them. */
import type { LocaleCode } from '@kelva/contract/records'

export const SUPPORTED_LANGUAGES = ['tr', 'en'] as const satisfies readonly LocaleCode[]

/** Where the browser keeps the choice. */
export const LOCALE_KEY = 'kelva.locale'

/** The language in which the page begins. */
export function storedLanguage(): LocaleCode {
  try {
    const stored = localStorage.getItem(LOCALE_KEY)
    return SUPPORTED_LANGUAGES.find((language) => language === stored) ?? 'tr'
  } catch {
    return 'tr'
  }
}

let shown: LocaleCode = 'tr'

export const shownLanguage = (): LocaleCode => shown

/** Called by `i18n` whenever the language changes. */
export function setShownLanguage(language: LocaleCode): void {
  shown = language
}
