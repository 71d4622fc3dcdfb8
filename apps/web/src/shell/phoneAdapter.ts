/** Joins the page to the phone shell that shows it. Loaded in the phone apps only. */
import { phoneBridge } from '../core/config'

interface AppRouter {
  navigate(path: string): unknown
}

let isInstalled = false

export function installNative(_router: AppRouter): void {
  if (!phoneBridge || isInstalled) return
  isInstalled = true
  document.documentElement.dataset.app = phoneBridge.platform
}
