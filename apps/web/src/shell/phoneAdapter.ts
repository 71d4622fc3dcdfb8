/** Joins the page to the phone shell that shows it. Loaded in the phone apps only. */
import { parseDeepLink } from '@kelva/shared/deepLinks'
import { loadFeatureService } from '../core/frame/featureServices'
import { isAndroidApp, phoneBridge } from '../core/host/config'
import { onNativeEvent } from '../core/host/nativeBridge'
import { isInAppPath } from '../core/routes/inAppPath'
import { type AppRouter, openOnceSettled } from './openOnceSettled'
import { openOwnPagesWith } from './parts/linkGuard'
import { followThemeInStatusBar } from './phone/statusBar'
import { parseWebLink } from './phone/webLinks'

type LinkEvent = { url?: unknown } | null

let isInstalled = false

/** Runs once in a page; everything that it starts lasts as long as the page. */
export function installNative(router: AppRouter): void {
  if (!phoneBridge || isInstalled) return
  isInstalled = true
  document.documentElement.dataset.app = phoneBridge.platform
  const open = openOnceSettled(router)
  openOwnPagesWith(open)

  onNativeEvent<LinkEvent>('deepLink', (event) => {
    const url = event?.url
    const path = typeof url === 'string' ? (parseDeepLink(url) ?? parseWebLink(url)) : null
    if (path) open(path)
  })
  onNativeEvent<LinkEvent>('pushOpened', (event) => {
    const url = event?.url
    if (typeof url === 'string' && isInAppPath(url)) open(url)
  })
  if (isAndroidApp) {
    // The system's own controls can end the call while the page sleeps.
    onNativeEvent('voiceLeave', () => {
      void loadFeatureService('voice')
        .then((voice) => voice.leaveVoice())
        .catch(() => {})
    })
  }
  followThemeInStatusBar()
}
