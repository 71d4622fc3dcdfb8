/** Whether this device can be reached while no page is open, and if not, why. */
import { isDesktopApp, isIosDevice, phoneBridge } from '../../core/host/config'
import { serviceWorkerEnvironment, shouldRegisterServiceWorker } from '../../core/host/serviceWorker'

export interface PushEnvironment {
  desktop: boolean
  /** The phone app that shows the page. */
  app: 'ios' | 'android' | null
  /** Whether that app can register for push messages. */
  appPush: boolean
  /** Whether the page may have a service worker. */
  serviceWorker: boolean
  pushApi: boolean
  ios: boolean
  /** The page runs as an installed application. */
  standalone: boolean
}

export type PushSupport =
  { ok: true } | { ok: false; reason: 'desktop' | 'server-off' | 'unsupported' | 'ios-install' | 'no-sw' }

export function currentPushEnvironment(page: Window = window): PushEnvironment {
  const { navigator } = page
  const app = phoneBridge?.platform ?? null
  return {
    desktop: isDesktopApp,
    app,
    appPush: app === 'ios' || (app === 'android' && phoneBridge?.features?.includes('push') === true),
    serviceWorker: shouldRegisterServiceWorker(serviceWorkerEnvironment(page)),
    pushApi: 'PushManager' in page && 'Notification' in page && 'serviceWorker' in navigator,
    ios: isIosDevice,
    standalone:
      (navigator as { standalone?: boolean }).standalone === true ||
      page.matchMedia('(display-mode: standalone)').matches,
  }
}

/** `webPush` and `appPush` say what the server offers. */
export function pushSupport(environment: PushEnvironment, webPush: boolean, appPush = false): PushSupport {
  const no = (reason: Exclude<PushSupport, { ok: true }>['reason']) => ({ ok: false, reason }) as const
  if (environment.desktop) return no('desktop')
  if (environment.app) {
    if (!environment.appPush) return no('unsupported')
    return appPush ? { ok: true } : no('server-off')
  }
  // On these phones only installed pages may receive messages.
  if (environment.ios && !environment.standalone) return no('ios-install')
  if (!environment.pushApi) return no('unsupported')
  if (!environment.serviceWorker) return no('no-sw')
  return webPush ? { ok: true } : no('server-off')
}
