/** Registers this device for push messages, keeps the registration current, and ends it. */

import type { Snowflake } from '@kelva/contract/records'
import { isAndroidApp, isPhoneApp } from '../../core/host/config'
import { type NativePushRegistration, nativePushStatus, registerNativePush } from '../../core/host/nativeBridge'
import { neededServiceWorker, PUSH_OWNER_KEY } from '../../core/host/serviceWorker'
import { api } from '../../core/server/api'
import { appServerOn, type PushDevice, publicPushConfig, pushServerConfig, removePushDevice } from './pushServer'

/** The worker may never be installed, so the wait has an end. On a slow line its files take a while. */
const WORKER_WAIT_MS = 30_000

// ── Whom this device's messages belong to ───────────────────────────────────────────────────────────────────────────

export function pushOwner(): Snowflake | null {
  try {
    return localStorage.getItem(PUSH_OWNER_KEY)
  } catch {
    return null
  }
}

function setPushOwner(userId: Snowflake | null): void {
  try {
    if (userId) localStorage.setItem(PUSH_OWNER_KEY, userId)
    else localStorage.removeItem(PUSH_OWNER_KEY)
  } catch {
    // Without storage the registration is not renewed at the next start.
  }
}

export async function devicePushPermission(): Promise<NotificationPermission> {
  if (!isPhoneApp) return 'Notification' in window ? Notification.permission : 'default'
  const status = await nativePushStatus()
  return status === 'granted' || status === 'denied' ? status : 'default'
}

// ── The browser's subscription ──────────────────────────────────────────────────────────────────────────────────────

export function urlBase64ToBytes(text: string): Uint8Array<ArrayBuffer> {
  const padded = text
    .replace(/-/g, '+')
    .replace(/_/g, '/')
    .padEnd(Math.ceil(text.length / 4) * 4, '=')
  return Uint8Array.from(atob(padded), (character) => character.charCodeAt(0))
}

export async function browserSubscription(): Promise<PushSubscription | null> {
  const registration = await navigator.serviceWorker?.getRegistration()
  return (await registration?.pushManager?.getSubscription()) ?? null
}

/** Whether the subscription was made for this key of the server. */
function hasKey(subscription: PushSubscription, key: Uint8Array): boolean {
  const held = subscription.options?.applicationServerKey
  if (!held) return true
  const bytes = new Uint8Array(held)
  return bytes.length === key.length && bytes.every((byte, index) => byte === key[index])
}

function postSubscription(subscription: PushSubscription): Promise<PushDevice> {
  const { endpoint, keys, expirationTime } = subscription.toJSON()
  return api.post('/users/@me/push-subscriptions', {
    endpoint: endpoint ?? subscription.endpoint,
    keys: { p256dh: keys?.p256dh ?? '', auth: keys?.auth ?? '' },
    expirationTime: expirationTime ?? null,
  })
}

function workerRegistration(): Promise<ServiceWorkerRegistration> {
  const tooLate = new Promise<never>((_, reject) =>
    setTimeout(() => reject(new Error('no service worker')), WORKER_WAIT_MS),
  )
  return Promise.race([neededServiceWorker(), tooLate])
}

async function subscribeBrowser(publicKey: string): Promise<PushSubscription> {
  const key = urlBase64ToBytes(publicKey)
  const { pushManager } = await workerRegistration()
  const held = await pushManager.getSubscription()
  if (held && hasKey(held, key)) return held
  // A browser holds one subscription a site, so the one for an older key has to go first.
  await held?.unsubscribe().catch(() => {})
  return pushManager.subscribe({ userVisibleOnly: true, applicationServerKey: key })
}

// ── The phone's registration ────────────────────────────────────────────────────────────────────────────────────────

const postRegistration = ({ token, sandbox }: NativePushRegistration): Promise<PushDevice> =>
  isAndroidApp
    ? api.post('/users/@me/push-subscriptions/fcm', { token })
    : api.post('/users/@me/push-subscriptions/apns', { token, sandbox })

// ── On, off, and once at every start ────────────────────────────────────────────────────────────────────────────────

/** Rejects with the message `server-off`, `denied` or `dismissed`, or with the error of the registration. */
export async function enablePush(userId: Snowflake): Promise<PushDevice> {
  const device = await (isPhoneApp ? enableOnPhone() : enableInBrowser())
  setPushOwner(userId)
  return device
}

async function enableOnPhone(): Promise<PushDevice> {
  if (!(await appServerOn())) throw new Error('server-off')
  const registration = await registerNativePush()
  if (registration.status !== 'granted') throw new Error('denied')
  return postRegistration(registration)
}

async function enableInBrowser(): Promise<PushDevice> {
  const server = await pushServerConfig()
  if (!server) throw new Error('server-off')
  const permission = await Notification.requestPermission()
  if (permission !== 'granted') throw new Error(permission === 'denied' ? 'denied' : 'dismissed')
  return postSubscription(await subscribeBrowser(server.publicKey))
}

/**
 * Ends push messages on this device; `device` is its own entry in the server's list. Rejects in the phone app when the
 * server could not be reached: nothing else stops the messages there.
 */
export async function disablePush(device: Pick<PushDevice, 'id'> | null | undefined): Promise<void> {
  if (device) {
    await removePushDevice(device.id).catch((error) => {
      if (isPhoneApp) throw error
    })
  }
  setPushOwner(null)
  await browserSubscription()
    .then((subscription) => subscription?.unsubscribe())
    .catch(() => {})
}

/**
 * Sends the current address of this device to the server, since the system may have changed it. Forgets the
 * registration when the permission or the server's offer is gone; an unreachable server changes nothing.
 */
export async function syncPushSubscription(userId: Snowflake): Promise<void> {
  if (pushOwner() !== userId) return
  try {
    await (isPhoneApp ? syncPhone() : syncBrowser())
  } catch {
    // The next start tries again.
  }
}

async function syncPhone(): Promise<void> {
  const isGranted = (await nativePushStatus()) === 'granted'
  if (isGranted && (await publicPushConfig()) === null) return
  if (isGranted && (await appServerOn())) await postRegistration(await registerNativePush())
  else setPushOwner(null)
}

async function syncBrowser(): Promise<void> {
  if (!('Notification' in window)) return
  if (Notification.permission !== 'granted') return setPushOwner(null)
  const offered = await publicPushConfig()
  if (!offered) return
  const subscription = await browserSubscription()
  if (offered.push && subscription && hasKey(subscription, urlBase64ToBytes(offered.push.publicKey))) {
    await postSubscription(subscription)
  } else setPushOwner(null)
}
