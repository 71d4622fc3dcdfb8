/** Where the servers are and which host the page runs in. Computed once per page; nobody else tests the environment. */

import type { DesktopBridge } from '@kelva/shared/desktopBridge'

export interface PhoneBridge {
  platform: 'ios' | 'android'
  /** The version of the app itself; the page in it has its own. */
  version?: string
  build?: string
  /** Features of this shell beyond the first version, such as `push`. */
  features?: readonly string[]
}

export type ClientPlatform = 'web' | 'desktop-win' | 'desktop-mac' | 'mobile-web' | 'ios' | 'android'

const page = globalThis as { kelvaDesktop?: DesktopBridge; kelvaNative?: { platform?: string } }

const isPhoneBridge = (bridge: { platform?: string } | undefined): bridge is PhoneBridge =>
  bridge?.platform === 'ios' || bridge?.platform === 'android'

export const desktopBridge: DesktopBridge | null = page.kelvaDesktop ?? null
export const isDesktopApp = desktopBridge !== null
export const phoneBridge: PhoneBridge | null = isPhoneBridge(page.kelvaNative) ? page.kelvaNative : null
export const isPhoneApp = phoneBridge !== null
export const isIosApp = phoneBridge?.platform === 'ios'
export const isAndroidApp = phoneBridge?.platform === 'android'
/** The refresh token lives in the host's secure storage, not only in a cookie. */
export const isNativeShell = isDesktopApp || isPhoneApp

const { userAgent, maxTouchPoints } = navigator

/** On these devices the page cannot change the output volume. An iPad says it is a Mac, but no Mac has a touch screen. */
export const isIosDevice =
  isIosApp || /iPhone|iPad|iPod/.test(userAgent) || (/Macintosh/.test(userAgent) && maxTouchPoints > 1)

function clientPlatform(): ClientPlatform {
  if (phoneBridge) return phoneBridge.platform
  // The servers know two desktop systems; Linux counts as the one whose features it shares.
  if (desktopBridge) return desktopBridge.platform === 'darwin' ? 'desktop-mac' : 'desktop-win'
  return /Mobi/i.test(userAgent) ? 'mobile-web' : 'web'
}

/** Sent as `platform` at sign-in and when the gateway session begins. */
export const CLIENT_PLATFORM: ClientPlatform = clientPlatform()

const withoutTrailingSlash = (address: string) => address.replace(/\/+$/, '')

/** Origin of the REST interface. Media addresses without a scheme are relative to it. */
export const API_BASE_URL = withoutTrailingSlash(
  desktopBridge?.config.apiUrl ?? import.meta.env.VITE_API_URL ?? location.origin,
)

/** The realtime gateway's WebSocket address, without a query; by default beside the REST interface. */
export const GATEWAY_URL: string =
  desktopBridge?.config.gatewayUrl ??
  import.meta.env.VITE_GATEWAY_URL ??
  `${API_BASE_URL.replace(/^http/, 'ws')}/gateway`

/** The public web site with the status, legal and help pages. */
export const SITE_URL = withoutTrailingSlash(
  desktopBridge?.config.siteUrl ?? import.meta.env.VITE_SITE_URL ?? location.origin,
)

/** The web application's address for people without an app; by default beside the REST interface. */
export const WEB_APP_ORIGIN = withoutTrailingSlash(import.meta.env.VITE_APP_URL ?? API_BASE_URL)

/** The e-mail address of the platform's operator, for example for questions about data. */
export const CONTACT_EMAIL: string = import.meta.env.VITE_CONTACT_EMAIL ?? 'iletisim@kelva.example'

/**
 * How links for other people begin. The address of a page inside an app opens nowhere else: the desktop host has a scheme
 * of its own, and a phone shell serves its page from the phone.
 */
export const linkOrigin = !isPhoneApp && /^https?:/.test(location.origin) ? location.origin : WEB_APP_ORIGIN
