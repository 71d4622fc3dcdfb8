/** Attention outside the page: title, badge and system notifications, behind a backend that a host may replace. */
import { useEffect } from 'react'
import { create } from 'zustand'
import { onAccountChange } from '../account/accountReset'
import { badgeCountText, setFaviconBadge } from './pageIcon'

const APP_TITLE = 'KELVA'
const DEFAULT_ICON = '/favicon-128x128.png'
const PROMPT_KEY = 'kelva.notifyPrompt'
/** How long a dismissed prompt stays away. */
const PROMPT_REST_MS = 30 * 24 * 60 * 60_000

export type SystemNotificationPermission = NotificationPermission | 'unsupported'

export interface SystemNotification {
  title: string
  body?: string
  icon?: string
  /** A later notification with the same tag replaces this one. */
  tag?: string
  silent?: boolean
  onClick?: () => void
}

export interface NotificationBackend {
  permission(): SystemNotificationPermission
  requestPermission(): Promise<SystemNotificationPermission>
  show(notification: SystemNotification): void
  setBadge(count: number): void
  /** Draws attention to the window, where the host can. */
  flash?(): void
}

export function formatWindowTitle(count: number, title: string = APP_TITLE): string {
  return count <= 0 ? title : `(${badgeCountText(count)}) ${title}`
}

let lastBadgeCount = -1

/** Those that the system may still show. */
const shownByBrowser = new Set<Notification>()

const isSupported = () => typeof Notification !== 'undefined'

const webBackend: NotificationBackend = {
  permission: () => (isSupported() ? Notification.permission : 'unsupported'),

  async requestPermission() {
    if (!isSupported()) return 'unsupported'
    try {
      return await Notification.requestPermission()
    } catch {
      return Notification.permission
    }
  },

  show({ title, body, icon = DEFAULT_ICON, tag, silent, onClick }) {
    if (!isSupported() || Notification.permission !== 'granted') return
    try {
      const notification = new Notification(title, { body, icon, tag, silent })
      shownByBrowser.add(notification)
      notification.onclose = () => void shownByBrowser.delete(notification)
      notification.onclick = () => {
        window.focus()
        notification.close()
        onClick?.()
      }
    } catch {
      // Some phones show notifications through the service worker only; push reaches them.
    }
  },

  setBadge(count) {
    if (typeof document === 'undefined' || count === lastBadgeCount) return
    lastBadgeCount = count
    document.title = formatWindowTitle(count)
    void setFaviconBadge(count)
  },
}

let backend = webBackend
const permissionListeners = new Set<(permission: SystemNotificationPermission) => void>()

function tellPermission(permission: SystemNotificationPermission): void {
  for (const listener of [...permissionListeners]) listener(permission)
}

export function setNotificationBackend(next: NotificationBackend): void {
  backend = next
  // The new backend has shown nothing yet.
  lastBadgeCount = -1
  tellPermission(backend.permission())
}

export function getNotificationPermission(): SystemNotificationPermission {
  return backend.permission()
}

export async function requestNotificationPermission(): Promise<SystemNotificationPermission> {
  const permission = await backend.requestPermission()
  tellPermission(permission)
  return permission
}

/** Listens for every answer about the permission. Returns the function that ends it. */
export function subscribeNotificationPermission(
  listener: (permission: SystemNotificationPermission) => void,
): () => void {
  permissionListeners.add(listener)
  return () => void permissionListeners.delete(listener)
}

export function showSystemNotification(notification: SystemNotification): void {
  if (backend.permission() !== 'granted') return
  backend.show(notification)
  backend.flash?.()
}

export function setAppBadge(count: number): void {
  backend.setBadge(Math.max(0, Math.floor(count)))
}

// The next person sees neither the count nor the messages of the one before, nor do they lead anywhere for them.
onAccountChange(() => {
  setAppBadge(0)
  for (const notification of shownByBrowser) notification.close()
  shownByBrowser.clear()
})

// ── The prompt that asks for the permission ─────────────────────────────────────────────────────────────────────────

interface NotifyPromptState {
  permission: SystemNotificationPermission
  dismissed: boolean
  /** A notification was held back only because the permission is not decided yet. */
  wanted: boolean
  setPermission: (permission: SystemNotificationPermission) => void
  want: () => void
  dismiss: () => void
}

function wasDismissed(): boolean {
  try {
    const dismissedAt = Number(localStorage.getItem(PROMPT_KEY))
    return dismissedAt > 0 && Date.now() - dismissedAt < PROMPT_REST_MS
  } catch {
    return false
  }
}

export const useNotifyPromptStore = create<NotifyPromptState>()((set) => ({
  permission: getNotificationPermission(),
  dismissed: wasDismissed(),
  wanted: false,
  setPermission: (permission) => set((state) => (state.permission === permission ? state : { permission })),
  want: () => set((state) => (state.wanted ? state : { wanted: true })),
  dismiss: () => {
    try {
      localStorage.setItem(PROMPT_KEY, String(Date.now()))
    } catch {
      // The prompt then comes back with the next page.
    }
    set({ dismissed: true })
  },
}))

onAccountChange(() => useNotifyPromptStore.setState({ wanted: false }))

subscribeNotificationPermission((permission) => useNotifyPromptStore.getState().setPermission(permission))

/**
 * Follows what was decided in the browser's own settings, or in another tab. For one component that lives with the page.
 */
export function useNotificationPermissionSync(): void {
  useEffect(() => {
    const sync = () =>
      useNotifyPromptStore.setState(({ dismissed }) => ({
        permission: getNotificationPermission(),
        dismissed: dismissed || wasDismissed(),
      }))
    window.addEventListener('focus', sync)
    document.addEventListener('visibilitychange', sync)
    return () => {
      window.removeEventListener('focus', sync)
      document.removeEventListener('visibilitychange', sync)
    }
  }, [])
}
