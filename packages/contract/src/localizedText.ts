import type { LocaleCode } from './records'

/** Written by the platform's staff in both languages; Turkish is used where English is missing. */
export interface LocalizedText {
  tr: string
  en?: string
}

export const textIn = (text: LocalizedText | null | undefined, language: LocaleCode): string =>
  text?.[language] || text?.tr || ''
