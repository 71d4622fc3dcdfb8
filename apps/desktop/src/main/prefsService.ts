/** Applies the person's choices: to the file, the system's start-up entry and the services that follow them. */
import { join } from 'node:path'
import type { DesktopPrefs, HostFacts } from '@kelva/shared/desktopBridge'
import { app, BrowserWindow, dialog, type MessageBoxOptions } from 'electron'
import type { ActivityWatcher } from './activity'
import type { DesktopContext } from './context'
import { writeJson } from './files'
import { restart } from './lifecycle'
import { log } from './log'
import { prefsDiff, sanitizePrefs } from './prefs'
import { HIDDEN_ARG } from './startArgs'
import { strings } from './strings'
import type { Updater } from './updater'

export const prefsPath = (userData: string) => join(userData, 'desktop-settings.json')

export interface PrefsService {
  facts(): HostFacts
  /** Takes the valid fields of a record from the page. */
  apply(record: unknown): void
}

/** Windows finds the entry again by both. A portable copy runs from a temporary folder, so its own path is used. */
const loginItem = ({ startMinimized }: DesktopPrefs) => ({
  path: process.env.PORTABLE_EXECUTABLE_FILE ?? process.execPath,
  args: startMinimized ? [HIDDEN_ARG] : [],
})

/** A Store installation follows the system's own settings, and Linux has no such entry. */
const hasLoginItem = ({ packaged, store, platform }: DesktopContext) =>
  packaged && !store && (platform === 'win32' || platform === 'darwin')

function applyLoginItem(ctx: DesktopContext) {
  if (!hasLoginItem(ctx)) return
  app.setLoginItemSettings({ openAtLogin: ctx.prefs.openOnStartup, ...loginItem(ctx.prefs) })
}

function openAtLogin({ store, prefs }: DesktopContext): boolean {
  try {
    return !store && app.getLoginItemSettings(loginItem(prefs)).openAtLogin === true
  } catch {
    return false
  }
}

export function createPrefsService(
  ctx: DesktopContext,
  services: { updater: Updater; activity: ActivityWatcher },
): PrefsService {
  let asking = false

  /** The graphics card is chosen once, when the host starts. */
  async function offerRestart() {
    if (asking) return
    asking = true
    const texts = strings(ctx.locale)
    const question: MessageBoxOptions = {
      type: 'question',
      title: app.getName(),
      message: texts.restartTitle,
      detail: texts.restartBody,
      buttons: [texts.restartNow, texts.later],
      defaultId: 0,
      cancelId: 1,
    }
    const parent = ctx.main ?? BrowserWindow.getFocusedWindow()
    try {
      const { response } = await (parent ? dialog.showMessageBox(parent, question) : dialog.showMessageBox(question))
      if (response === 0) restart(ctx, services.updater)
    } catch (error) {
      log.warn('the restart could not be offered', error)
    } finally {
      asking = false
    }
  }

  return {
    facts: () => ({
      prefs: ctx.prefs,
      hardwareAccelerationActive: ctx.hardwareAccelerationActive,
      openAtLogin: openAtLogin(ctx),
      canOpenAtLogin: hasLoginItem(ctx) || ctx.store,
      store: ctx.store,
    }),
    apply(record) {
      const before = ctx.prefs
      ctx.prefs = sanitizePrefs(record, before)
      writeJson(prefsPath(ctx.paths.userData), ctx.prefs)
      const changed = prefsDiff(before, ctx.prefs)
      if (changed.loginItem) applyLoginItem(ctx)
      if (changed.updater) services.updater.applyPrefs()
      if (changed.games) services.activity.refresh()
      ctx.events.emit('prefs', ctx.prefs, before)
      if (changed.restart && ctx.prefs.hardwareAcceleration !== ctx.hardwareAccelerationActive) offerRestart()
    },
  }
}
