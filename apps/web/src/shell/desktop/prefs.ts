/** The settings that the host acts on. They live in the account; the host keeps a copy for its next start. */

import type { DesktopPrefs } from '@kelva/shared/desktopBridge'
import { desktopBridge } from '../../core/host/config'

let pushed = ''

/** Makes the host follow these settings at once; does nothing outside the desktop application. */
export function pushToDesktop(prefs: DesktopPrefs): void {
  if (!desktopBridge) return
  pushed = JSON.stringify(prefs)
  desktopBridge.applySettings(prefs)
}

/** The same, unless the host has them already. */
export function syncDesktopPrefs(prefs: DesktopPrefs | undefined): void {
  if (prefs && JSON.stringify(prefs) !== pushed) pushToDesktop(prefs)
}
