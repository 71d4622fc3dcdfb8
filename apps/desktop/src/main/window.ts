/** The main window, which shows the application. It remembers its place, its size and how large it draws. */
import { join } from 'node:path'
import type { WindowSize, WindowState } from '@kelva/shared/desktopBridge'
import { app, BrowserWindow, type Input, screen } from 'electron'
import { BOOT_ARG, type DesktopBootArgs } from '../bridges/bootArgs'
import { IPC } from '../ipc'
import type { DesktopContext } from './context'
import { debouncedWriter, readJson } from './files'
import { log } from './log'
import { hasDeveloperTools, isolatedPage } from './pages'
import {
  MIN_HEIGHT,
  MIN_WIDTH,
  nextZoom,
  restoreWindowState,
  type SavedWindowState,
  sizeBounds,
  type ZoomDirection,
} from './windowState'

const BACKGROUND = '#0B0D16'
const TRAFFIC_LIGHTS = { x: 14, y: 11 }

/** A page that crashes as soon as it loads is loaded again after longer and longer pauses. */
const RELOAD_MS = 500
const MAX_RELOAD_MS = 60_000
/** A page that has run for this long counts as healthy. */
const STABLE_MS = 60_000

const ZOOM_KEYS: ReadonlyMap<string, ZoomDirection> = new Map([
  ['=', 'in'],
  ['+', 'in'],
  ['-', 'out'],
  ['0', 'reset'],
])

interface SizeControl {
  current(): WindowSize
  remember(size: WindowSize): void
}
const sizeControls = new WeakMap<BrowserWindow, SizeControl>()

/** Maximising shows a window, so those that begin hidden wait with it. */
const waitMaximized = new WeakSet<BrowserWindow>()

/** The work areas of all displays, the primary one first. */
export function workAreas() {
  const primary = screen.getPrimaryDisplay()
  const others = screen.getAllDisplays().filter(({ id }) => id !== primary.id)
  return [primary, ...others].map(({ workArea }) => workArea)
}

/** Brings the window forward, from wherever it is. */
export function showWindow(window: BrowserWindow) {
  if (waitMaximized.delete(window)) window.maximize()
  if (window.isMinimized()) window.restore()
  if (!window.isVisible()) window.show()
  window.focus()
}

export const getWindowSize = (window: BrowserWindow): WindowSize => sizeControls.get(window)?.current() ?? 'auto'

/** Returns the size that is in force from now on. */
export function setWindowSize(window: BrowserWindow, size: WindowSize): WindowSize {
  const control = sizeControls.get(window)
  if (!control) return 'auto'
  control.remember(size)
  const bounds = sizeBounds(size, screen.getDisplayMatching(window.getBounds()).workArea)
  if (bounds) {
    outsideFullScreen(window, () => {
      waitMaximized.delete(window)
      if (window.isMaximized()) window.unmaximize()
      window.setBounds(bounds)
    })
  }
  return size
}

/** The system takes its time to leave full screen: macOS would ignore new bounds and keep a black screen when hidden. */
function outsideFullScreen(window: BrowserWindow, act: () => void) {
  if (!window.isFullScreen()) {
    act()
    return
  }
  window.once('leave-full-screen', act)
  window.setFullScreen(false)
}

export function getWindowState(window: BrowserWindow): WindowState {
  const history = window.webContents.navigationHistory
  return {
    maximized: window.isMaximized(),
    focused: window.isFocused(),
    fullscreen: window.isFullScreen(),
    canGoBack: history.canGoBack(),
    canGoForward: history.canGoForward(),
  }
}

function frameFor({ platform, paths }: DesktopContext): Electron.BrowserWindowConstructorOptions {
  switch (platform) {
    case 'darwin':
      return { titleBarStyle: 'hiddenInset', trafficLightPosition: TRAFFIC_LIGHTS }
    case 'win32':
      return { frame: false, icon: join(paths.icons, 'icon.ico') }
    default:
      return { frame: false, icon: join(paths.icons, 'icon-512.png') }
  }
}

export function createMainWindow(ctx: DesktopContext, { show }: { show: boolean }): BrowserWindow {
  const path = join(ctx.paths.userData, 'window-state.json')
  const { x, y, width, height, maximized, ...restored } = restoreWindowState(readJson(path), workAreas())
  let { zoomFactor, size } = restored

  const boot: DesktopBootArgs = {
    version: ctx.version,
    apiUrl: ctx.config.apiUrl,
    gatewayUrl: ctx.config.gatewayUrl,
    siteUrl: ctx.config.siteUrl,
    allowedOrigins: ctx.appOrigins,
  }
  const window = new BrowserWindow({
    show: false,
    ...(x !== undefined && y !== undefined && { x, y }),
    width,
    height,
    minWidth: MIN_WIDTH,
    minHeight: MIN_HEIGHT,
    title: app.getName(),
    backgroundColor: BACKGROUND,
    autoHideMenuBar: true,
    ...frameFor(ctx),
    webPreferences: {
      ...isolatedPage(ctx, ctx.paths.mainBridge),
      spellcheck: true,
      // Voice and the realtime connection continue while the window is hidden.
      backgroundThrottling: false,
      additionalArguments: [BOOT_ARG + encodeURIComponent(JSON.stringify(boot))],
    },
  })
  const page = window.webContents
  if (maximized) waitMaximized.add(window)

  const writer = debouncedWriter<SavedWindowState>(path)
  const save = () => {
    if (window.isDestroyed()) return
    const isMaximized = waitMaximized.has(window) || window.isMaximized()
    writer.write({ ...window.getNormalBounds(), maximized: isMaximized, zoomFactor, size })
  }
  sizeControls.set(window, {
    current: () => size,
    remember(next) {
      size = next
      save()
    },
  })
  const saveNow = () => {
    save()
    writer.flush()
  }
  window.on('resize', save).on('move', save).on('maximize', save).on('unmaximize', save)

  const tellState = () => {
    if (!window.isDestroyed()) ctx.send(IPC.windowState, getWindowState(window))
  }
  window
    .on('maximize', tellState)
    .on('unmaximize', tellState)
    .on('focus', tellState)
    .on('blur', tellState)
    .on('enter-full-screen', tellState)
    .on('leave-full-screen', tellState)
    .on('focus', () => window.flashFrame(false))
    .once('ready-to-show', () => {
      if (show) showWindow(window)
      tellState()
    })
  page.on('did-navigate', tellState).on('did-navigate-in-page', tellState)

  const applyZoom = () => page.setZoomFactor(zoomFactor)
  page.on('did-finish-load', applyZoom)
  page.on('before-input-event', (event, input) => {
    const command = commandOf(ctx, input)
    if (!command) return
    event.preventDefault()
    if (command === 'developer-tools') {
      page.toggleDevTools()
      return
    }
    zoomFactor = nextZoom(zoomFactor, command)
    applyZoom()
    save()
  })

  // A page with unsaved edits would not close, and nobody would see why the program, or the computer, does not end.
  page.on('will-prevent-unload', (event) => {
    if (ctx.quitting) event.preventDefault()
  })
  // Windows ends the session without asking the program to quit.
  window.on('session-end', () => {
    ctx.quitting = true
    saveNow()
  })
  window.on('close', (event) => {
    saveNow()
    const hides = ctx.platform === 'darwin' || (ctx.prefs.closeToTray && ctx.hasTray)
    if (ctx.quitting || !hides) return
    event.preventDefault()
    outsideFullScreen(window, () => window.hide())
  })

  reloadAfterCrashes(ctx, window)
  load(ctx, window)
  return window
}

/** The host's own actions for keys, before the page gets them. */
function commandOf(ctx: DesktopContext, input: Input): ZoomDirection | 'developer-tools' | undefined {
  const modifier = ctx.platform === 'darwin' ? input.meta : input.control
  if (input.type !== 'keyDown' || !modifier || input.alt) return undefined
  if (hasDeveloperTools(ctx) && input.shift && input.key.toLowerCase() === 'i') return 'developer-tools'
  return ZOOM_KEYS.get(input.key)
}

function load(ctx: DesktopContext, window: BrowserWindow) {
  window.loadURL(ctx.startUrl).catch((error) => log.error('the application could not be loaded', error))
}

function reloadAfterCrashes(ctx: DesktopContext, window: BrowserWindow) {
  let pause = RELOAD_MS
  let loadedAt = Date.now()
  window.webContents.on('render-process-gone', (_event, { reason }) => {
    log.error(`the page's process ended: ${reason}`)
    if (reason === 'clean-exit' || window.isDestroyed()) return
    pause = Date.now() - loadedAt > STABLE_MS ? RELOAD_MS : Math.min(2 * pause, MAX_RELOAD_MS)
    setTimeout(() => {
      if (window.isDestroyed()) return
      loadedAt = Date.now()
      load(ctx, window)
    }, pause)
  })
}
