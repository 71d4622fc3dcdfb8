import { type LocalizedText, textIn } from '@kelva/contract/localizedText'
import { useCallback } from 'react'
import { useStaffI18n } from '../kit'

/** Returns the function that picks a name in the interface's language; Turkish where English is missing. */
export function useNameIn(): (name: LocalizedText | null | undefined) => string {
  const { lang } = useStaffI18n()
  return useCallback((name) => textIn(name, lang), [lang])
}
