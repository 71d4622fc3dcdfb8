/** Joins the page to the desktop host that shows it. Loaded in the host's main window only. */
import { desktopBridge } from '../core/config'

interface AppRouter {
  navigate(path: string): unknown
}

let isInstalled = false

export function installDesktop(_router: AppRouter): void {
  if (!desktopBridge || isInstalled) return
  isInstalled = true
  document.documentElement.dataset.desktop = desktopBridge.platform
}
