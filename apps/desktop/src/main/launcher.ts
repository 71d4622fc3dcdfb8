/**
 * Runs before the main window opens: may this version still run, and is there a newer one? A small window shows the
 * answer and asks what to do; a hidden start checks without it and continues in any case.
 */
import type { UpdateState } from '@kelva/shared/desktopBridge'
import { app, BrowserWindow, type IpcMainEvent, ipcMain, net } from 'electron'
import { IPC } from '../ipc'
import type { SplashAction, SplashActionId, SplashView } from '../splashView'
import { APP_ORIGIN, DESKTOP_PREFIX } from './appProtocol'
import type { DesktopContext } from './context'
import { openExternalSafe, openSystemPage } from './external'
import {
  downloadLine,
  isUpdateRequired,
  type LaunchInput,
  launchDecision,
  type PublicConfigCheck,
} from './launchDecision'
import { quit } from './lifecycle'
import { log } from './log'
import { isFrom, isolatedPage, SMALL_PAGES } from './pages'
import { strings } from './strings'
import type { Updater } from './updater'

const SPLASH_URL = `${APP_ORIGIN}${DESKTOP_PREFIX}splash.html`
const BACKGROUND = '#0D0B33'

/**
 * Both checks run side by side, so together they take about as long as the slower limit, not the
 * sum.
 */
const CONFIG_MS = 6_000
const UPDATE_CHECK_MS = 20_000
/** Long enough to read that the update is being installed. */
const INSTALL_PAUSE_MS = 600

/**
 * Does not reject: a failed request, a timeout or an unreadable answer becomes a status, which
 * `launchDecision` can weigh.
 */
async function fetchPublicConfig(apiUrl: string, timeoutMs = CONFIG_MS): Promise<PublicConfigCheck> {
  try {
    // The signal also covers reading the body below, so a stalled answer ends at the same limit.
    const answer = await net.fetch(`${apiUrl}/api/v1/config/public`, { signal: AbortSignal.timeout(timeoutMs) })
    // The server was reached, so this is not 'offline', even though no minimum is known.
    if (!answer.ok) return { status: 'error', minVersion: null }
    const { desktopMinVersion } = await answer.json()
    return { status: 'ok', minVersion: typeof desktopMinVersion === 'string' ? desktopMinVersion : null }
  } catch {
    // A timeout while the system has a network counts as 'error', which lets the app start,
    // whereas 'offline' leads to a question.
    return { status: net.isOnline() ? 'error' : 'offline', minVersion: null }
  }
}

/** The operation itself continues after that time, but its result is ignored. */
function withTimeout<Result>(operation: Promise<Result>, ms: number, fallback: Result): Promise<Result> {
  let timer: NodeJS.Timeout
  const timeout = new Promise<Result>((resolve) => {
    // `setTimeout` hands `fallback` to `resolve` as its argument.
    timer = setTimeout(resolve, ms, fallback)
  })
  // The timer is cleared whichever side wins. A rejection that comes before the limit is passed
  // on, not replaced by the fallback.
  return Promise.race([operation, timeout]).finally(() => clearTimeout(timer))
}

async function checkForUpdate(updater: Updater): Promise<LaunchInput['update']> {
  if (!updater.enabled) return 'disabled'
  const { available, state } = await updater.check()
  // Looked at before `available`, so a check that ended in an error is not taken for "nothing
  // newer".
  if (state.phase === 'error') return 'error'
  return available ? 'available' : 'none'
}

/** Kept here, since it cannot be found by its address before its page has loaded. */
let splashWindow: BrowserWindow | null = null

function createSplashWindow(ctx: DesktopContext): BrowserWindow {
  const window = new BrowserWindow({
    show: false,
    width: 300,
    height: 340,
    center: true,
    frame: false,
    resizable: false,
    maximizable: false,
    fullscreenable: false,
    title: app.getName(),
    backgroundColor: BACKGROUND,
    webPreferences: { ...isolatedPage(ctx, ctx.paths.splashBridge), partition: SMALL_PAGES },
  })
  splashWindow = window
  // Shown only once the page has drawn, which avoids an empty frame.
  window.once('ready-to-show', () => window.show())
  window.loadURL(SPLASH_URL).catch((error) => log.error('the launcher could not be shown', error))
  return window
}

export function closeSplashWindows() {
  // `destroy` still emits 'closed', so the listener in `runLauncher` quits the app unless the
  // launcher has finished or quitting has begun.
  if (splashWindow?.isDestroyed() === false) splashWindow.destroy()
  splashWindow = null
}

/** Resolves when the main window may open; never when the person quits or an update is being installed. */
export function runLauncher(ctx: DesktopContext, updater: Updater, { visible }: { visible: boolean }): Promise<void> {
  // Only `finish` resolves this, so each path that must hold back the main window simply does not
  // call it.
  return new Promise((resolve) => {
    const window = visible ? createSplashWindow(ctx) : null
    let view: SplashView | null = null
    // `running` keeps two checks from overlapping and is reset for a retry; `done` is set once and
    // stays.
    let running = false
    let done = false

    function show(kind: SplashView['kind'], download?: Extract<UpdateState, { phase: 'downloading' }>) {
      // Kept even when nothing can be sent, because 'ready' sends it again and the button handlers
      // compare against its kind.
      view = viewOf(ctx, kind)
      if (download) view = { ...view, detail: downloadLine(download, ctx.locale), progress: download.percent }
      if (window && !window.isDestroyed()) window.webContents.send(IPC.splashState, view)
    }

    function finish() {
      if (done) return
      // Set before `resolve`, so that closing the small window afterwards no longer quits the app.
      // The window itself stays open here, showing 'starting', until `closeSplashWindows` is
      // called.
      done = true
      ipcMain.off(IPC.splashAction, receive)
      show('starting')
      resolve()
    }

    async function check() {
      // A second press on retry during a check does nothing.
      if (running || done) return
      running = true
      show('checking')
      const [config, update] = await Promise.all([
        fetchPublicConfig(ctx.config.apiUrl),
        withTimeout(checkForUpdate(updater), UPDATE_CHECK_MS, 'error'),
      ])
      const { minVersion } = config
      const { version: current, prefs } = ctx
      const autoInstall = prefs.autoInstallUpdates
      const step = launchDecision({ config: config.status, minVersion, current, update, autoInstall })
      log.info(`launcher: config=${config.status} update=${update} → ${step}`)

      // Worked out again because the step 'download' does not tell whether the update was
      // optional. It selects the view after a failure: 'failed' lets the person continue,
      // 'required' does not.
      const isRequired = config.status === 'ok' && isUpdateRequired(minVersion, current)
      // A hidden start has nobody to ask, so 'required' and 'offline' also lead to `finish`, and a
      // download goes on in the background without delaying it.
      if (!window) {
        if (step === 'download') updater.download().catch((error) => log.warn('update download failed', error))
        finish()
      } else if (step === 'start') finish()
      else if (step === 'download') await updateFirst(isRequired ? 'required' : 'failed')
      else show(step === 'update-failed' ? 'failed' : step)
      running = false
    }

    /** `otherwise` is what the person sees if the update fails. */
    async function updateFirst(otherwise: 'required' | 'failed') {
      // Other phases are ignored here, since the views before and after the download are set by
      // the code below.
      const follow = (state: UpdateState) => {
        if (state.phase === 'downloading') show('downloading', state)
      }
      ctx.events.on('update', follow)
      // The event reports only later changes, so a download already under way is shown at once
      // from the current state.
      follow(updater.state())
      try {
        // An update fetched earlier goes straight to the installer.
        if (updater.state().phase !== 'downloaded') await updater.download()
        show('installing')
        // `finish` is not called after this, so the main window stays closed while the installer
        // takes over. The callback puts the person back before a view with a retry button.
        setTimeout(() => updater.install(() => show(otherwise)), INSTALL_PAUSE_MS)
      } catch (error) {
        log.warn('startup update download failed', error)
        show(otherwise)
      } finally {
        // Removed after success as well as failure, or each retry would add another listener and
        // late progress could overwrite the view.
        ctx.events.off('update', follow)
      }
    }

    const actions: Record<SplashActionId | 'ready', () => void> = {
      // A view sent before the page was listening is lost, so the page asks for the latest one
      // when it is ready.
      ready: () => view && window?.webContents.send(IPC.splashState, view),
      retry: check,
      // Tied to the view on show, so this has no effect while a required update is displayed.
      continue: () => view?.kind === 'failed' && finish(),
      'open-anyway': () => view?.kind === 'offline' && finish(),
      support: () => openExternalSafe(`${ctx.config.siteUrl}/destek/`),
      download: () => (ctx.store ? openSystemPage('store-updates') : openExternalSafe(`${ctx.config.siteUrl}/indir/`)),
      quit() {
        // Must precede `close`, or the 'closed' listener would call `quit` too.
        ctx.quitting = true
        window?.close()
        setImmediate(() => quit(ctx))
      },
    }
    function receive(event: IpcMainEvent, id: unknown) {
      // `hasOwn` ignores inherited names such as 'toString', which a plain lookup would find on
      // the object.
      if (isFrom(ctx, window, event) && Object.hasOwn(actions, id as string)) actions[id as keyof typeof actions]()
    }

    ipcMain.on(IPC.splashAction, receive)
    // Closing the small window before the launcher has finished means that the person does not
    // want to start.
    window?.once('closed', () => {
      if (!done && !ctx.quitting) quit(ctx)
    })
    check()
  })
}

function viewOf({ locale, version, store }: DesktopContext, kind: SplashView['kind']): SplashView {
  const texts = strings(locale)
  // The first button given becomes the primary one, so the order in the cases below matters. An
  // empty detail is left out of the view.
  const view = (title: string, detail?: string, ...buttons: [SplashActionId, string][]): SplashView => ({
    kind,
    title,
    ...(detail && { detail }),
    actions: buttons.map(([id, label], index): SplashAction => ({ id, label, primary: index === 0 })),
  })
  switch (kind) {
    case 'checking':
      return view(texts.splashChecking)
    case 'downloading':
      return view(texts.splashDownloading)
    case 'installing':
      return view(texts.splashInstalling)
    case 'starting':
      return view(texts.splashStarting)
    case 'required':
      return view(
        texts.splashRequired,
        texts.splashRequiredHelp(version),
        ['retry', texts.retry],
        ['download', store ? texts.storeUpdates : texts.download],
        ['quit', texts.quit],
      )
    case 'offline':
      return view(
        texts.splashOffline,
        texts.splashOfflineHelp,
        ['retry', texts.retry],
        ['open-anyway', texts.openAnyway],
      )
    case 'failed':
      return view(
        texts.splashFailed,
        texts.splashFailedHelp,
        ['retry', texts.retry],
        ['continue', texts.continueCurrent],
        ['support', texts.support],
      )
  }
}
