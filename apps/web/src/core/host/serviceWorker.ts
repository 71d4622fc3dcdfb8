import { create } from 'zustand'

/** The user who owns this browser's push subscription. */
export const PUSH_OWNER_KEY = 'kelva.push.user'
const OPT_OUT_KEY = 'kelva.sw'
/** Window event with a path to open, such as that of a clicked push message. */
export const NAVIGATE_EVENT = 'kelva:navigate'
const SERVICE_WORKER_UPDATE_INTERVAL = 60 * 60_000
/** The first installation loads files that nobody waits for, so the page comes first. */
const FIRST_INSTALLATION_DELAY_MS = 10_000
/** A version found this soon after the page loaded takes over without asking. */
const TAKE_OVER_WINDOW_MS = 60_000

export interface ServiceWorkerEnvironment {
  production: boolean
  desktop: boolean
  nativeApp: boolean
  supported: boolean
  secureContext: boolean
  optedOut: boolean
}

export function serviceWorkerEnvironment(page: Window): ServiceWorkerEnvironment {
  return {
    production: import.meta.env.PROD,
    desktop: 'kelvaDesktop' in page,
    // Checks only that it exists, since a shell of an unknown platform must not get a service worker either.
    nativeApp: 'kelvaNative' in page,
    supported: 'serviceWorker' in page.navigator,
    secureContext: page.isSecureContext,
    optedOut: isOptedOut(page),
  }
}

function isOptedOut(page: Window): boolean {
  try {
    return page.localStorage.getItem(OPT_OUT_KEY) === 'off'
  } catch {
    return false
  }
}

export function shouldRegisterServiceWorker(environment: ServiceWorkerEnvironment): boolean {
  const { production, desktop, nativeApp, supported, secureContext, optedOut } = environment
  return production && supported && secureContext && !desktop && !nativeApp && !optedOut
}

interface ServiceWorkerUpdateState {
  /** The installed worker that waits to take over. */
  waiting: ServiceWorker | null
  setWaiting(worker: ServiceWorker): void
}

export const useServiceWorkerUpdateStore = create<ServiceWorkerUpdateState>()((set) => ({
  waiting: null,
  setWaiting: (waiting) => set({ waiting }),
}))

/** Registers the service worker once the page has loaded; false where there is to be none. */
export function registerServiceWorker(page: Window = window, environment = serviceWorkerEnvironment(page)): boolean {
  if (!shouldRegisterServiceWorker(environment)) return false
  if (page.document.readyState === 'complete') void register(page)
  else page.addEventListener('load', () => void register(page), { once: true })
  return true
}

/** Begins the installation, if it has not begun. */
const install = ({ serviceWorker }: Navigator) => serviceWorker.register('/sw.js', { scope: '/' })

/** The worker, for callers that need it now: its first installation then does not wait for an idle moment. */
export async function neededServiceWorker({ navigator }: Window = window): Promise<ServiceWorkerRegistration> {
  await install(navigator)
  return navigator.serviceWorker.ready
}

async function register(page: Window): Promise<void> {
  const { serviceWorker } = page.navigator
  serviceWorker.addEventListener('message', ({ data }) => {
    if (data?.type !== 'NAVIGATE' || typeof data.url !== 'string') return
    if (followers === 0) missedPath = data.url
    page.dispatchEvent(new CustomEvent(NAVIGATE_EVENT, { detail: data.url }))
  })
  serviceWorker.startMessages()
  if (!serviceWorker.controller) await new Promise((resolve) => page.setTimeout(resolve, FIRST_INSTALLATION_DELAY_MS))
  try {
    const registration = await install(page.navigator)
    watchForUpdates(page, registration)
  } catch (error) {
    console.warn('[sw] registration failed', error)
  }
}

let followers = 0
/** A click may start the page, long before anything in it can lead anywhere. */
let missedPath: string | null = null

/**
 * Calls `open` with the path of every push message that is clicked, and with the last one that came before anybody
 * listened. Returns the function that ends it.
 */
export function followPushLinks(open: (path: string) => void, page: Window = window): () => void {
  const follow = (event: Event) => {
    const { detail } = event as CustomEvent<unknown>
    if (typeof detail === 'string') open(detail)
  }
  followers += 1
  page.addEventListener(NAVIGATE_EVENT, follow)
  if (missedPath !== null) open(missedPath)
  missedPath = null
  return () => {
    followers -= 1
    page.removeEventListener(NAVIGATE_EVENT, follow)
  }
}

function watchForUpdates(page: Window, registration: ServiceWorkerRegistration): void {
  // Without a controller this is the first installation, which replaces nothing.
  const isControlled = () => page.navigator.serviceWorker.controller !== null
  if (registration.waiting && isControlled()) handleNewWorker(page, registration.waiting)
  registration.addEventListener('updatefound', () => {
    const worker = registration.installing
    if (!worker) return
    const handleOnceInstalled = () => {
      if (worker.state !== 'installed' || !isControlled()) return
      worker.removeEventListener('statechange', handleOnceInstalled)
      handleNewWorker(page, worker)
    }
    worker.addEventListener('statechange', handleOnceInstalled)
    handleOnceInstalled()
  })
  page.setInterval(() => void registration.update().catch(() => {}), SERVICE_WORKER_UPDATE_INTERVAL)
}

function handleNewWorker(page: Window, worker: ServiceWorker): void {
  if (page.performance.now() < TAKE_OVER_WINDOW_MS) worker.postMessage({ type: 'SKIP_WAITING' })
  else useServiceWorkerUpdateStore.getState().setWaiting(worker)
}

/** Lets the waiting version take over and reloads into it. */
export function applyServiceWorkerUpdate(page: Window = window): void {
  const { waiting } = useServiceWorkerUpdateStore.getState()
  // Another tab may have let it take over already; the change of controller is then past.
  if (waiting?.state === 'installed') {
    page.navigator.serviceWorker.addEventListener('controllerchange', () => page.location.reload(), { once: true })
    waiting.postMessage({ type: 'SKIP_WAITING' })
  } else {
    page.location.reload()
  }
}

/** Ends web push at sign-out, in the background, and takes back what it has shown; no failure may hold the sign-out up. */
export function forgetWebPush(page: Window = window): void {
  try {
    page.localStorage.removeItem(PUSH_OWNER_KEY)
  } catch {
    // Without storage nothing was kept.
  }
  void cancelWebPush(page).catch(() => {})
}

async function cancelWebPush(page: Window): Promise<void> {
  const registration = await page.navigator.serviceWorker?.getRegistration()
  for (const message of (await registration?.getNotifications?.()) ?? []) message.close()
  const subscription = await registration?.pushManager?.getSubscription()
  await subscription?.unsubscribe()
}
