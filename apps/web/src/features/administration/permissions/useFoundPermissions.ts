import { PERMISSION_INFO } from '@kelva/contract/permissionInfo'
import type { PermissionName } from '@kelva/contract/permissions'
import { foldForSearch } from '@kelva/shared/folding'
import { useCallback } from 'react'
import { useLanguage } from '../../../core/texts/i18n'

/** Returns a function that tells whether a search finds a permission, by its name or its description. */
export function useFoundPermissions(search: string): (name: PermissionName) => boolean {
  const language = useLanguage()
  const query = foldForSearch(search.trim())
  return useCallback(
    (name) => {
      const { label, description } = PERMISSION_INFO[name][language]
      return [label, description].some((text) => foldForSearch(text).includes(query))
    },
    [language, query],
  )
}
