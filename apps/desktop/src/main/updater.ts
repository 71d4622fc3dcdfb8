/** Updates of the host from its release feed: it looks every few hours, downloads, and installs when asked or at the end. */
import type { UpdateState } from '@kelva/shared/desktopBridge'
import { autoUpdater } from 'electron-updater'
import type { DesktopContext } from './context'
import { log } from './log'
import { INITIAL_UPDATE_STATE, reduceUpdate, type UpdateEvent, updateDisabledReason } from './updateState'

const PERIODIC_MS = 4 * 60 * 60 * 1000
/** An installer that has not ended the host within this time never will. */
const INSTALL_MS = 30_000

export interface UpdateCheckResult {
  available: boolean
  /** Only when one is available. */
  version?: string
  state: UpdateState
}

export interface Updater {
  /** Whether this installation can update itself; it never changes during a run. */
  readonly enabled: boolean
  state(): UpdateState
  /** Never fails: a failure becomes the state. */
  check(options?: { download?: boolean }): Promise<UpdateCheckResult>
  /** Starts the download of the available update, or joins the one under way. */
  download(): Promise<void>
  /** Quits and starts the installer of a downloaded update. `failed` is called if that fails and the host continues. */
  install(failed?: () => void): void
  applyPrefs(): void
  startPeriodic(): void
}

const messageOf = (error: unknown) => (error instanceof Error ? error.message : String(error))

function isSupported(platform: NodeJS.Platform): boolean {
  // Other Linux packages belong to the system, which updates them.
  return platform === 'win32' || platform === 'darwin' || (platform === 'linux' && Boolean(process.env.APPIMAGE))
}

export function createUpdater(ctx: DesktopContext): Updater {
  let state = INITIAL_UPDATE_STATE
  let downloading: Promise<void> | null = null
  let periodic: NodeJS.Timeout | undefined
  let installFailed: (() => void) | null = null

  function dispatch(event: UpdateEvent) {
    const next = reduceUpdate(state, event)
    if (next === state) return
    state = next
    ctx.update = next
    ctx.events.emit('update', next)
  }

  const forceDev = process.env.KELVA_FORCE_DEV_UPDATES === '1'
  const feedUrl = ctx.config.updateFeedUrl
  const reason = updateDisabledReason({
    store: ctx.store,
    packaged: ctx.packaged,
    forceDev,
    feedUrl,
    portable: Boolean(process.env.PORTABLE_EXECUTABLE_DIR),
    supported: isSupported(ctx.platform),
  })
  const enabled = reason === null

  function result(): UpdateCheckResult {
    const version = 'version' in state ? state.version : ''
    return { available: version !== '', ...(version && { version }), state }
  }

  function download(): Promise<void> {
    if (!enabled) return Promise.resolve()
    downloading ??= autoUpdater
      .downloadUpdate()
      .then(() => {})
      .finally(() => {
        downloading = null
      })
    return downloading
  }

  function applyPrefs() {
    if (!enabled || !feedUrl) return
    const beta = ctx.prefs.updateChannel === 'beta'
    autoUpdater.autoDownload = false
    autoUpdater.autoInstallOnAppQuit = ctx.prefs.autoInstallUpdates
    autoUpdater.allowPrerelease = beta
    // The updater's own `channel` would also allow going back to an older version.
    autoUpdater.setFeedURL({ provider: 'generic', url: feedUrl, channel: beta ? 'beta' : 'latest' })
  }

  if (reason) {
    dispatch({ type: 'disable', reason })
  } else {
    autoUpdater.forceDevUpdateConfig = forceDev
    autoUpdater.logger = {
      info: (message) => log.info(`updater: ${message}`),
      warn: (message) => log.warn(`updater: ${message}`),
      error: (message) => log.error(`updater: ${message}`),
    }
    applyPrefs()
    autoUpdater
      .on('checking-for-update', () => dispatch({ type: 'check' }))
      .on('update-available', ({ version }) => dispatch({ type: 'available', version }))
      .on('update-not-available', () => dispatch({ type: 'not-available', at: Date.now() }))
      .on('download-progress', (progress) => dispatch({ ...progress, type: 'progress' }))
      .on('update-downloaded', ({ version }) => dispatch({ type: 'downloaded', version }))
      .on('appimage-filename-updated', (path) => {
        // A restart finds the new file here.
        process.env.APPIMAGE = path
      })
      .on('error', (error) => {
        dispatch({ type: 'error', message: error?.message || 'update error' })
        installFailed?.()
      })
  }

  return {
    enabled,
    state: () => state,
    download,
    applyPrefs,

    async check({ download: downloads = false } = {}) {
      if (!enabled || state.phase === 'downloaded' || state.phase === 'downloading') return result()
      try {
        await autoUpdater.checkForUpdates()
      } catch (error) {
        dispatch({ type: 'error', message: messageOf(error) })
      }
      if (downloads && state.phase === 'available') {
        download().catch((error) => log.warn('background update download failed', error))
      }
      return result()
    },

    install(failed) {
      if (installFailed) return
      if (state.phase !== 'downloaded') return failed?.()
      const giveUp = () => {
        clearTimeout(patience)
        installFailed = null
        // The host continues, so closing its window hides it again.
        ctx.quitting = false
        log.warn('the update could not be installed')
        failed?.()
      }
      const patience = setTimeout(giveUp, INSTALL_MS)
      installFailed = giveUp
      ctx.quitting = true
      autoUpdater.quitAndInstall(true, true)
    },

    startPeriodic() {
      if (!enabled || periodic) return
      periodic = setInterval(async () => {
        // A check that fails meanwhile would make a running download forget its version.
        if (state.phase === 'downloaded' || state.phase === 'downloading') return
        try {
          await autoUpdater.checkForUpdates()
          if (state.phase === 'available') await download()
        } catch {
          // The updater has reported the error already, and the next check comes by itself.
        }
      }, PERIODIC_MS)
    },
  }
}
