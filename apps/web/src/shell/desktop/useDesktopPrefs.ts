import type { DesktopPrefs } from '@kelva/shared/desktopBridge'
import { useCallback } from 'react'
import { currentUserSettings, useSaveSettings } from '../../core/account/userSettings'
import { pushToDesktop } from './prefs'

/** Changes desktop preferences: the host follows at once, and the account remembers. */
export function useChangeDesktopPrefs(): (patch: Partial<DesktopPrefs>) => void {
  const save = useSaveSettings()
  return useCallback(
    (patch) => {
      previewDesktopPrefs(patch)
      void save({ desktop: patch })
    },
    [save],
  )
}

/** Shows on the host what a change would do, without saving it. */
export function previewDesktopPrefs(patch: Partial<DesktopPrefs>): void {
  const settings = currentUserSettings()
  if (settings) pushToDesktop({ ...settings.desktop, ...patch })
}
