/** Builds the host's services in their order, looks for updates and opens the main window. */
import { existsSync } from 'node:fs'
import { join } from 'node:path'
import { app, autoUpdater, Menu, session } from 'electron'
import { IPC } from '../ipc'
import { startActivity } from './activity'
import { type DesktopContext, originOf } from './context'
import { type DeepLinks, registerProtocolClient } from './deepLinks'
import { prepareHook } from './inputHook'
import { registerIpc } from './ipcHandlers'
import { closeSplashWindows, runLauncher } from './launcher'
import { quit } from './lifecycle'
import { log } from './log'
import { createVoiceOverlay, type VoiceOverlay } from './overlay'
import { lockNavigation } from './pages'
import { createPrefsService } from './prefsService'
import { setupScreenShare } from './screen'
import { createSecureStore } from './secureStore'
import { setupSession } from './session'
import { createShortcuts } from './shortcuts'
import { startsHidden } from './startArgs'
import { localeFromSystem } from './strings'
import { createTray, type TrayHandle } from './tray'
import { createUpdater, type Updater } from './updater'
import { createMainWindow } from './window'

/**
 * Resolves once the main window is created, which may be before it is shown, or earlier if the
 * program is quitting by the time the launcher is done.
 */
export async function boot(ctx: DesktopContext, links: DeepLinks) {
  ctx.locale = localeFromSystem(app.getLocale())
  // The tray's state takes the locale set just above, and has to have it before `tryTray` builds
  // the tray.
  ctx.tray = { ...ctx.tray, locale: ctx.locale }
  // The event reports only pages created from now on, so this has to precede the first window.
  app.on('web-contents-created', (_event, page) => lockNavigation(ctx, page))
  logStart(ctx)
  applicationMenu(ctx.platform)
  setupSession(ctx)
  registerProtocolClient(ctx)

  await prepareHook()
  // The order follows the arguments: the preferences need the updater and the activity watcher,
  // and `registerIpc` needs them all. The handlers are registered before the launcher and the main
  // window open, so no early request from those pages goes unanswered.
  const updater = createUpdater(ctx)
  const shortcuts = createShortcuts(ctx)
  const screenShare = setupScreenShare(ctx, session.defaultSession)
  const activity = startActivity(ctx)
  const secureStore = createSecureStore(ctx.paths.userData)
  const prefs = createPrefsService(ctx, { updater, activity })
  registerIpc(ctx, { updater, shortcuts, screenShare, activity, secureStore, prefs })
  ctx.events.on('update', (state) => ctx.send(IPC.updateState, state))
  const tray = tryTray(ctx, updater)
  // Filled in only after the launcher. The program can quit before that, hence the `?.` in the
  // `will-quit` handler.
  let overlay: VoiceOverlay | undefined

  app.on('activate', () => ctx.showMain())
  const end = () => {
    ctx.quitting = true
  }
  app.on('before-quit', end)
  // On macOS an update closes the windows first, perhaps long after it was requested.
  autoUpdater.on('before-quit-for-update', end)
  app.on('will-quit', () => {
    overlay?.dispose()
    shortcuts.dispose()
    activity.dispose()
    tray?.destroy()
  })
  // Having a listener at all switches off Electron's own quitting here, so on macOS the program
  // stays without windows. Elsewhere it quits once `ctx.main` is null.
  app.on('window-all-closed', () => {
    if (ctx.platform !== 'darwin' && !ctx.main) app.quit()
  })

  // Decided once, before the wait. Someone may ask for the window during it, so `ctx.wanted` is
  // read again when the window is ready.
  const hidden = !ctx.wanted && isHiddenStart(ctx)
  const skipsLauncher = ctx.config.devUrl !== null || process.env.KELVA_SKIP_LAUNCHER === '1'
  if (!skipsLauncher) {
    // A hidden start runs the launcher as well, only without showing it. If the race below is won
    // by `whenWanted`, the checks still go on in the background.
    const checks = runLauncher(ctx, updater, { visible: !hidden })
    // Once somebody asks for the window, it no longer waits for the checks of a hidden start.
    await (hidden ? Promise.race([checks, ctx.whenWanted]) : checks)
  }
  // Quitting may have begun during the wait, and a new window must not open then.
  if (ctx.quitting) return

  const main = createMainWindow(ctx, { show: false })
  ctx.main = main
  // The `window-all-closed` handler quits only when this is null.
  main.once('closed', () => {
    ctx.main = null
  })
  overlay = createVoiceOverlay(ctx)
  overlay.attach(main)
  links.attach(main)
  // The window is created unshown and appears when its first content is drawn. The launcher closes
  // after that, so there is no moment without a window; on a hidden start it closes all the same.
  main.once('ready-to-show', () => {
    if (!hidden || ctx.wanted) ctx.showMain()
    closeSplashWindows()
  })

  updater.startPeriodic()
  // After a visible launcher no further check starts here.
  if (skipsLauncher || hidden) updater.check({ download: true })
}

function logStart({ version, platform, store, packaged, config, paths }: DesktopContext) {
  const build = store ? 'msix' : packaged ? 'packaged' : 'dev'
  const runtime = `electron ${process.versions.electron}`
  log.info(`${app.getName()} ${version} (${platform}, ${runtime}, ${build}) api=${originOf(config.apiUrl)}`)
  // A development server brings its own pages, so only without one does the file matter. Its
  // absence is logged, and the start goes on.
  if (!config.devUrl && !existsSync(join(paths.webRoot, 'index.html'))) {
    log.error(`the web application is missing in ${paths.webRoot}`)
  }
}

/** Other systems get no menu: the page has its own, and a menu would take its keyboard shortcuts. */
function applicationMenu(platform: NodeJS.Platform) {
  if (platform !== 'darwin') {
    Menu.setApplicationMenu(null)
    return
  }
  // On macOS shortcuts such as copy and paste work through the edit menu, so the menu cannot be
  // left out there.
  const view = { label: 'View', submenu: [{ role: 'togglefullscreen' as const }] }
  Menu.setApplicationMenu(
    Menu.buildFromTemplate([{ role: 'appMenu' }, { role: 'editMenu' }, view, { role: 'windowMenu' }]),
  )
}

/**
 * A desktop without a tray does not stop the start. `hasTray` is set only after `createTray` has
 * returned, so a failure leaves it untouched.
 */
function tryTray(ctx: DesktopContext, updater: Updater): TrayHandle | null {
  try {
    const tray = createTray(ctx, updater, () => quit(ctx))
    ctx.hasTray = true
    return tray
  } catch (error) {
    log.warn('tray unavailable', error)
    return null
  }
}

/**
 * In the macOS case the preference alone is not enough: the system must also have opened the
 * program at login.
 */
const isHiddenStart = ({ platform, prefs }: DesktopContext) =>
  startsHidden(process.argv, prefs.startMinimized) ||
  (platform === 'darwin' && prefs.startMinimized && app.getLoginItemSettings().wasOpenedAtLogin)
