import { type LocalizedText, textIn } from '@kelva/contract/localizedText'
import { useCallback } from 'react'
import { useStaffI18n } from '../kit'

/** Gives names in the language of the interface; Turkish where English is missing. */
export function useNameIn(): (name: LocalizedText | null | undefined) => string {
  const { lang } = useStaffI18n()
  return useCallback((name) => textIn(name, lang), [lang])
}
