/** Answers the main window's page. Whatever it sends is checked here before anything acts on it. */
import { type BrowserWindow, ipcMain } from 'electron'
import { type Channel, IPC } from '../ipc'
import type { ActivityWatcher } from './activity'
import type { DesktopContext } from './context'
import { openSystemPage } from './external'
import { restart } from './lifecycle'
import { closeNotifications, flash, setBadge, showNotification } from './notifications'
import { isFrom } from './pages'
import {
  badgeOf,
  bindingsOf,
  deviceTokenOf,
  notificationOf,
  refreshTokenOf,
  selectionOf,
  trayStateOf,
} from './payloads'
import type { PrefsService } from './prefsService'
import type { ScreenShare } from './screen'
import type { SecureStore } from './secureStore'
import type { Shortcuts } from './shortcuts'
import type { Updater } from './updater'
import { getWindowSize, getWindowState, setWindowSize } from './window'
import { parseWindowSize } from './windowState'

/**
 * The caller must have built all of these before `registerIpc` is called, which takes them out of
 * the record at once.
 */
export interface Services {
  updater: Updater
  shortcuts: Shortcuts
  screenShare: ScreenShare
  activity: ActivityWatcher
  secureStore: SecureStore
  prefs: PrefsService
}

/**
 * To be called once in a process: the runtime refuses a second handler for a channel, and a second
 * listener would act twice on each message. The handlers read `ctx.main` for each message, so a
 * window created later needs no new registration.
 */
export function registerIpc(ctx: DesktopContext, services: Services) {
  const { updater, shortcuts, screenShare, activity, secureStore, prefs } = services

  // For messages that expect no answer. One from a foreign sender is dropped silently, since
  // nobody waits for a result.
  const on = (channel: Channel, act: (payload: unknown) => void) =>
    ipcMain.on(channel, (event, payload) => {
      if (isFrom(ctx, ctx.main, event)) act(payload)
    })
  // For requests. The sender waits on a promise, so a refusal has to throw: returning nothing
  // would look like a valid answer. An `answer` that is itself a promise is awaited by the
  // runtime.
  const handle = (channel: Channel, answer: (payload: unknown) => unknown) =>
    ipcMain.handle(channel, (event, payload) => {
      if (!isFrom(ctx, ctx.main, event)) throw new Error('forbidden')
      return answer(payload)
    })
  /** Only messages of a living main window get this far. */
  const main = () => ctx.main as BrowserWindow
  // Fetched anew on each use, because the main window may have been replaced since the last
  // message.
  const history = () => main().webContents.navigationHistory

  on(IPC.windowMinimize, () => main().minimize())
  on(IPC.windowMaximize, () => (main().isMaximized() ? main().unmaximize() : main().maximize()))
  on(IPC.windowClose, () => main().close())
  on(IPC.windowBack, () => history().canGoBack() && history().goBack())
  on(IPC.windowForward, () => history().canGoForward() && history().goForward())
  handle(IPC.windowGetState, () => getWindowState(main()))
  handle(IPC.windowSizeGet, () => getWindowSize(main()))
  // The window gets only what `parseWindowSize` makes of the payload, not the payload itself.
  handle(IPC.windowSizeSet, (size) => setWindowSize(main(), parseWindowSize(size)))

  handle(IPC.updateGetState, () => updater.state())
  handle(IPC.updateCheck, () => updater.check({ download: true }))
  on(IPC.updateInstall, () => updater.install())

  on(IPC.notify, (payload) => {
    const notification = notificationOf(payload)
    // A payload from which no notification can be made shows nothing.
    if (notification) showNotification(ctx, notification)
  })
  on(IPC.notifyCloseAll, closeNotifications)
  on(IPC.badge, (payload) => {
    const { count, overlay } = badgeOf(payload)
    setBadge(ctx, count, overlay)
  })
  on(IPC.flash, () => flash(ctx))
  on(IPC.trayState, (payload) => {
    // An empty payload leaves the last state in place, and no listener is told.
    if (!payload) return
    // The whole record is replaced, so the host's own unread count has to be carried over from the
    // old one.
    ctx.tray = trayStateOf(payload, ctx.tray.unread)
    // Set before the event goes out, so that listeners which build texts already find the new
    // language.
    ctx.locale = ctx.tray.locale
    ctx.events.emit('tray', ctx.tray)
  })

  handle(IPC.shortcutsRegister, (payload) => shortcuts.register(bindingsOf(payload)))

  handle(IPC.screenSources, () => screenShare.sources())
  handle(IPC.screenSelect, (payload) => {
    const selection = selectionOf(payload)
    // Without a valid selection the request is still answered, but nothing is selected.
    if (selection) screenShare.select(selection)
  })
  on(IPC.screenCancel, () => screenShare.cancel())

  handle(IPC.gameCurrent, () => activity.current())

  handle(IPC.settingsGet, () => prefs.facts())
  on(IPC.settingsApply, (payload) => prefs.apply(payload))
  // The raw payload may be passed on, as it serves only as a key into a fixed table: an unknown
  // one finds no address and opens nothing.
  on(IPC.systemOpen, openSystemPage)
  on(IPC.relaunch, () => restart(ctx, updater))

  handle(IPC.authGet, () => secureStore.get())
  // The two tokens are stored apart, and each goes through a check of its own before the store
  // sees it.
  handle(IPC.authSet, (token) => secureStore.set(refreshTokenOf(token)))
  handle(IPC.authDeviceGet, () => secureStore.device.get())
  handle(IPC.authDeviceSet, (token) => secureStore.device.set(deviceTokenOf(token)))
}
