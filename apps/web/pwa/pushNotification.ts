import { withoutTurns } from '@kelva/shared/writingDirection'
import { isInAppPath } from '../src/core/routes/inAppPath'

const APP_NAME = 'KELVA'

/** The options of a notification, with the ones that only service workers may use. */
export interface PushNotificationOptions extends NotificationOptions {
  renotify: boolean
  timestamp?: number
  data: { url: string; kind: string }
}

/** The page that a notification leads to; home when it names none that is safe to open. */
export const pushPath = (value: unknown): string => (typeof value === 'string' && isInAppPath(value) ? value : '/home')

const cut = (value: unknown, length: number) => (typeof value === 'string' ? withoutTurns(value).slice(0, length) : '')

/** The notification for a push message, whatever its content: browsers withdraw the permission if none is shown. */
export function pushNotification(message: unknown): { title: string; options: PushNotificationOptions } {
  const payload = (typeof message === 'object' && message !== null ? message : {}) as Record<string, unknown>
  const { icon, ts } = payload
  const tag = cut(payload.tag, 64)
  return {
    title: cut(payload.title, 120) || APP_NAME,
    options: {
      body: cut(payload.body, 300),
      icon: typeof icon === 'string' && icon.startsWith('https://') ? icon : '/icons/icon-192.png',
      badge: '/icons/badge-128.png',
      ...(tag && { tag }),
      // Without a tag there is nothing to notify of again, and browsers refuse the notification.
      renotify: Boolean(payload.renotify) && tag !== '',
      requireInteraction: Boolean(payload.requireInteraction),
      ...(typeof ts === 'number' && { timestamp: ts }),
      data: { url: pushPath(payload.url), kind: cut(payload.kind, 16) },
    },
  }
}
