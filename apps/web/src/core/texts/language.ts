/** The language of the interface, for rules that run where its texts cannot be loaded, as in measurements. */
import type { LocaleCode } from '@kelva/contract/records'

let shown: LocaleCode = 'tr'

export const shownLanguage = (): LocaleCode => shown

/** Called by the facility that holds the texts, whenever it speaks another language. */
export function setShownLanguage(language: LocaleCode): void {
  shown = language
}
