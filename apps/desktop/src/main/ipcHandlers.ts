/** Answers the main window's page. Whatever it sends is checked here before anything acts on it. */
import type { DesktopNotification } from '@kelva/shared/desktopBridge'
import { type BrowserWindow, ipcMain } from 'electron'
import { type Channel, IPC } from '../ipc'
import type { ActivityWatcher } from './activity'
import type { DesktopContext, TrayState } from './context'
import { openSystemPage } from './external'
import { relaunch } from './lifecycle'
import { flash, setBadge, showNotification } from './notifications'
import { isFrom } from './pages'
import type { PrefsService } from './prefsService'
import type { ScreenShare } from './screen'
import type { SecureStore } from './secureStore'
import type { Shortcuts } from './shortcuts'
import type { Updater } from './updater'
import { getWindowSize, getWindowState, setWindowSize } from './window'
import { parseWindowSize } from './windowState'

const MAX_KEYS = 4
const MAX_KEY_LENGTH = 24
const MAX_ID_LENGTH = 64
const MAX_BADGE_IMAGE = 200_000
const MAX_REFRESH_TOKEN = 4095
const MAX_DEVICE_TOKEN = 128

export const STATUSES = ['online', 'idle', 'dnd', 'invisible'] as const

export interface Services {
  updater: Updater
  shortcuts: Shortcuts
  screenShare: ScreenShare
  activity: ActivityWatcher
  secureStore: SecureStore
  prefs: PrefsService
}

type Fields = Record<string, unknown>
const fieldsOf = (payload: unknown): Fields =>
  typeof payload === 'object' && payload !== null ? (payload as Fields) : {}

const isText = (value: unknown): value is string => typeof value === 'string'

/** A token that cannot be real counts as none. */
const tokenOf = (payload: unknown, maxLength: number) =>
  isText(payload) && payload.length <= maxLength ? payload : null

export function keysOrNull(value: unknown): string[] | null {
  const isKey = (key: unknown) => isText(key) && key.length > 0 && key.length <= MAX_KEY_LENGTH
  return Array.isArray(value) && value.length > 0 && value.length <= MAX_KEYS && value.every(isKey) ? value : null
}

export function notificationOf(payload: unknown): DesktopNotification | null {
  const { id, title, body, icon, tag, silent, replyTo } = fieldsOf(payload)
  if (!isText(id) || !isText(title)) return null
  return {
    id: id.slice(0, MAX_ID_LENGTH),
    title,
    ...(isText(body) && { body }),
    icon: isText(icon) ? icon : null,
    ...(isText(tag) && { tag: tag.slice(0, MAX_ID_LENGTH) }),
    silent: Boolean(silent),
    ...(isText(replyTo) && /^\d{1,20}$/.test(replyTo) && { replyTo }),
  }
}

/** The host counts by itself what is unread. */
export function trayStateOf(payload: unknown, unread: number): TrayState {
  const { signedIn, status, micOff, deafened, notificationsMutedUntil: until, locale } = fieldsOf(payload)
  return {
    signedIn: Boolean(signedIn),
    status: STATUSES.find((known) => known === status) ?? 'online',
    micOff: Boolean(micOff),
    deafened: Boolean(deafened),
    notificationsMutedUntil: Number.isFinite(until) ? (until as number) : null,
    locale: locale === 'en' ? 'en' : 'tr',
    unread,
  }
}

export function registerIpc(ctx: DesktopContext, services: Services) {
  const { updater, shortcuts, screenShare, activity, secureStore, prefs } = services

  const on = (channel: Channel, act: (payload: unknown) => void) =>
    ipcMain.on(channel, (event, payload) => {
      if (isFrom(ctx, ctx.main, event)) act(payload)
    })
  const handle = (channel: Channel, answer: (payload: unknown) => unknown) =>
    ipcMain.handle(channel, (event, payload) => {
      if (!isFrom(ctx, ctx.main, event)) throw new Error('forbidden')
      return answer(payload)
    })
  /** Only messages of a living main window get this far. */
  const main = () => ctx.main as BrowserWindow
  const history = () => main().webContents.navigationHistory

  on(IPC.windowMinimize, () => main().minimize())
  on(IPC.windowMaximize, () => (main().isMaximized() ? main().unmaximize() : main().maximize()))
  on(IPC.windowClose, () => main().close())
  on(IPC.windowBack, () => history().canGoBack() && history().goBack())
  on(IPC.windowForward, () => history().canGoForward() && history().goForward())
  handle(IPC.windowGetState, () => getWindowState(main()))
  handle(IPC.windowSizeGet, () => getWindowSize(main()))
  handle(IPC.windowSizeSet, (size) => setWindowSize(main(), parseWindowSize(size)))

  handle(IPC.updateGetState, () => updater.state())
  handle(IPC.updateCheck, () => updater.check({ download: true }))
  on(IPC.updateInstall, () => updater.install())

  on(IPC.notify, (payload) => {
    const notification = notificationOf(payload)
    if (notification) showNotification(ctx, notification)
  })
  on(IPC.badge, (payload) => {
    const { count, overlay } = fieldsOf(payload)
    setBadge(ctx, Number(count) || 0, isText(overlay) && overlay.length < MAX_BADGE_IMAGE ? overlay : null)
  })
  on(IPC.flash, () => flash(ctx))
  on(IPC.trayState, (payload) => {
    if (!payload) return
    ctx.tray = trayStateOf(payload, ctx.tray.unread)
    ctx.locale = ctx.tray.locale
    ctx.events.emit('tray', ctx.tray)
  })

  handle(IPC.shortcutsRegister, (payload) => {
    const { pushToTalk, toggleMute, toggleDeafen, toggleOverlay } = fieldsOf(payload)
    return shortcuts.register({
      pushToTalk: keysOrNull(pushToTalk),
      toggleMute: keysOrNull(toggleMute),
      toggleDeafen: keysOrNull(toggleDeafen),
      toggleOverlay: keysOrNull(toggleOverlay),
    })
  })

  handle(IPC.screenSources, () => screenShare.sources())
  handle(IPC.screenSelect, (payload) => {
    const { sourceId, audio } = fieldsOf(payload)
    if (isText(sourceId) && /^(screen|window):[\w:.-]+$/.test(sourceId)) {
      screenShare.select({ sourceId, audio: Boolean(audio) })
    }
  })
  on(IPC.screenCancel, () => screenShare.cancel())

  handle(IPC.gameCurrent, () => activity.current())

  handle(IPC.settingsGet, () => prefs.facts())
  on(IPC.settingsApply, (payload) => prefs.apply(payload))
  on(IPC.systemOpen, openSystemPage)
  on(IPC.relaunch, () => relaunch(ctx))

  handle(IPC.authGet, () => secureStore.get())
  handle(IPC.authSet, (token) => secureStore.set(tokenOf(token, MAX_REFRESH_TOKEN)))
  handle(IPC.authDeviceGet, () => secureStore.device.get())
  handle(IPC.authDeviceSet, (token) => secureStore.device.set(tokenOf(token, MAX_DEVICE_TOKEN)))
}
