/*
 * Builds the record that the host's services share, from the user data folder, the environment and
 * the files beside the bundle. The log begins first, so that the JSON files read after it can
 * report that they are broken. The two methods look at `ctx.main` when they are called, so they
 * follow whichever window is put there later. The user data folder must be chosen before the call,
 * since its path is read once and kept.
 */
import { EventEmitter } from 'node:events'
import { dirname, join } from 'node:path'
import { DEFAULT_DESKTOP_PREFS } from '@kelva/shared/desktopBridge'
import { app, BrowserWindow } from 'electron'
import { APP_ORIGIN } from './appProtocol'
import { resolveConfig } from './config'
import { type DesktopContext, originOf } from './context'
import { readJson } from './files'
import { initLog } from './log'
import { sanitizePrefs } from './prefs'
import { prefsPath } from './prefsService'
import { localeFromSystem } from './strings'
import { showWindow } from './window'

/** Reads what the person's files and the build say, and begins the log. */
export function createContext(store: boolean): DesktopContext {
  const userData = app.getPath('userData')
  initLog(join(userData, 'logs'))

  const here = __dirname
  const packaged = app.isPackaged
  const config = resolveConfig(
    process.env,
    readJson(join(userData, 'config.json')),
    readJson(join(here, 'build-info.json')),
    packaged,
  )
  const prefs = sanitizePrefs(readJson(prefsPath(userData)), DEFAULT_DESKTOP_PREFS)
  const locale = localeFromSystem(process.env.LANG)
  // Null without a development server, or when its address does not parse; only the application's
  // own origin then counts.
  const devOrigin = config.devUrl && originOf(config.devUrl)

  // A promise runs its function at once, so the real resolver is in place before `ctx` exists. The
  // empty function only satisfies the type until then.
  let nowWanted = () => {}
  const whenWanted = new Promise<void>((resolve) => {
    nowWanted = resolve
  })

  const ctx: DesktopContext = {
    version: app.getVersion(),
    packaged,
    store,
    platform: process.platform,
    config,
    paths: {
      userData,
      webRoot: join(here, 'renderer'),
      desktopRoot: join(here, 'splash'),
      icons: packaged ? join(process.resourcesPath, 'icons') : join(dirname(here), 'resources/generated'),
      mainBridge: join(here, 'mainBridge.cjs'),
      splashBridge: join(here, 'splashBridge.cjs'),
      overlayBridge: join(here, 'overlayBridge.cjs'),
    },
    appOrigins: devOrigin ? [APP_ORIGIN, devOrigin] : [APP_ORIGIN],
    startUrl: config.devUrl ?? `${APP_ORIGIN}/`,
    prefs,
    hardwareAccelerationActive: prefs.hardwareAcceleration,
    main: null,
    wanted: false,
    whenWanted,
    quitting: false,
    hasTray: false,
    locale,
    tray: {
      signedIn: false,
      status: 'online',
      micOff: false,
      deafened: false,
      notificationsMutedUntil: null,
      locale,
      unread: 0,
    },
    update: { phase: 'idle' },
    game: null,
    overlay: { active: false, hidden: false },
    events: new EventEmitter(),
    send(channel, payload) {
      // Comparing with false covers both cases: a missing window gives undefined and a destroyed
      // one true, and neither has a page.
      const page = ctx.main?.isDestroyed() === false ? ctx.main.webContents : null
      if (page?.isDestroyed() === false) page.send(channel, payload)
    },
    showMain() {
      if (!ctx.main || ctx.main.isDestroyed()) {
        // The flag can be asked at any time, while the promise wakes whoever already waits.
        // Resolving it again on later calls changes nothing.
        ctx.wanted = true
        nowWanted()
        // The launcher may be hidden behind other programs while it waits for an answer.
        const launcher = BrowserWindow.getAllWindows().find((window) => window.isVisible())
        if (launcher) showWindow(launcher)
        return
      }
      showWindow(ctx.main)
    },
  }
  return ctx
}
