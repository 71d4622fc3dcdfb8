/** Keeps the application reachable without a network, and shows push messages while no page is open. */
import { OFFLINE_URL, PRECACHE } from '../precache'
import { pushNotification, pushPath } from '../pushNotification'
import { swStrategy } from '../strategy'

declare const self: ServiceWorkerGlobalScope
/** The commit and the time of the build. */
declare const __VERSION__: string

const CACHE_PREFIX = 'kelva-'
const SHELL_CACHE = `${CACHE_PREFIX}shell-${__VERSION__}`
const ASSET_CACHE = `${CACHE_PREFIX}assets-${__VERSION__}`

self.addEventListener('install', (event) => event.waitUntil(precache()))
self.addEventListener('activate', (event) => event.waitUntil(takeOver()))

// A new version waits until the page says so: it may hold unsent text.
self.addEventListener('message', (event) => {
  if (event.data?.type === 'SKIP_WAITING') event.waitUntil(self.skipWaiting())
})

self.addEventListener('fetch', (event) => {
  const { request } = event
  const strategy = swStrategy(request, self.location.origin)
  if (strategy === 'navigate') event.respondWith(fetchPage(event))
  if (strategy === 'asset') event.respondWith(fetchAsset(event))
  if (strategy === 'precached') event.respondWith(fetchPrecached(request))
})

async function precache(): Promise<void> {
  const cache = await caches.open(SHELL_CACHE)
  // The browser's own cache may still hold the files of the version before.
  await cache.addAll(PRECACHE.map((path) => new Request(path, { cache: 'reload' })))
}

async function takeOver(): Promise<void> {
  const names = await caches.keys()
  const outdated = names.filter((name) => name.startsWith(CACHE_PREFIX) && name !== SHELL_CACHE && name !== ASSET_CACHE)
  await Promise.all(outdated.map((name) => caches.delete(name)))
  // The browser asks for a page while it still starts this worker.
  await self.registration.navigationPreload?.enable()
  await self.clients.claim()
}

// ── Requests ────────────────────────────────────────────────────────────────────────────────────────────────────────

async function fetchPage({ request, preloadResponse }: FetchEvent): Promise<Response> {
  try {
    const preloaded: Response | undefined = await preloadResponse
    // Without a network, Firefox returns the failed request as if it were an answer.
    return preloaded && preloaded.type !== 'error' ? preloaded : await fetch(request)
  } catch {
    const page = await caches.match(OFFLINE_URL, { cacheName: SHELL_CACHE })
    return page ?? new Response('offline', { status: 503, headers: { 'content-type': 'text/plain; charset=utf-8' } })
  }
}

async function fetchAsset(event: FetchEvent): Promise<Response> {
  const { request } = event
  const cache = await caches.open(ASSET_CACHE)
  const held = await cache.match(request)
  // A new `Response`, since for one from its cache the browser would store the compiled code again at each visit.
  if (held) return new Response(held.body, held)
  const response = await fetch(request)
  if (isKeepable(response)) {
    const copy = response.clone()
    // A full disk must not break the page that waits for the file.
    event.waitUntil(cache.put(request, copy).catch(() => {}))
  }
  return response
}

/** A missing file may be answered with the application's page, which would then stand in the file's place for good. */
const isKeepable = (response: Response) =>
  response.status === 200 && response.type === 'basic' && !response.headers.get('content-type')?.startsWith('text/html')

async function fetchPrecached(request: Request): Promise<Response> {
  return (await caches.match(request, { cacheName: SHELL_CACHE })) ?? fetch(request)
}

// ── Push messages ───────────────────────────────────────────────────────────────────────────────────────────────────

self.addEventListener('push', (event) => {
  const { title, options } = pushNotification(readMessage(event.data))
  event.waitUntil(self.registration.showNotification(title, options))
})

function readMessage(data: PushMessageData | null): unknown {
  try {
    return data?.json()
  } catch {
    return null
  }
}

self.addEventListener('notificationclick', (event) => {
  const path = pushPath(event.notification.data?.url)
  event.notification.close()
  event.waitUntil(openPath(path))
})

/** Opens the path in the page that the user last looked at; without a page, opens one. */
async function openPath(path: string): Promise<void> {
  const windows = await self.clients.matchAll({ type: 'window', includeUncontrolled: true })
  // A frame within a page, such as the one with a film, must not be led elsewhere.
  const pages = windows.filter(({ frameType }) => frameType !== 'nested')
  const page =
    pages.find(({ focused }) => focused) ??
    pages.find(({ visibilityState }) => visibilityState === 'visible') ??
    pages[0]
  if (!page) {
    await self.clients.openWindow(path)
    return
  }
  const focused = await page.focus().catch(() => null)
  const target = focused ?? page
  target.postMessage({ type: 'NAVIGATE', url: path })
}

// The browser has replaced the subscription; the page tells the server at its next start.
self.addEventListener('pushsubscriptionchange', (event) => {
  const key = event.oldSubscription?.options.applicationServerKey
  if (!key) return
  const subscription = self.registration.pushManager.subscribe({ userVisibleOnly: true, applicationServerKey: key })
  event.waitUntil(subscription.catch(() => {}))
})
