/** The rules for every page of the host: it is isolated, stays at its address and opens nothing. */
import type { BrowserWindow, IpcMainEvent, IpcMainInvokeEvent, WebContents, WebPreferences } from 'electron'
import { type DesktopContext, isAppUrl } from './context'
import { openExternalSafe } from './external'
import { log } from './log'

/**
 * The launcher and the voice panel have a session of their own: within one session, zoom applies to all pages of an
 * origin, and they share the main window's. The session stores nothing and is granted nothing.
 */
export const SMALL_PAGES = 'kelva-small-pages'

export const hasDeveloperTools = ({ packaged }: DesktopContext) => !packaged || process.env.KELVA_DEVTOOLS === '1'

/** `bridge` is the script through which alone the page reaches the host. */
export function isolatedPage(ctx: DesktopContext, bridge: string): WebPreferences {
  return {
    preload: bridge,
    contextIsolation: true,
    sandbox: true,
    nodeIntegration: false,
    webSecurity: true,
    allowRunningInsecureContent: false,
    devTools: hasDeveloperTools(ctx),
  }
}

/** Installed once on every page that the runtime makes. Links to elsewhere open in the system's browser. */
export function lockNavigation(ctx: DesktopContext, page: WebContents) {
  page.on('will-navigate', (event) => {
    if (isAppUrl(ctx, event.url)) return
    event.preventDefault()
    log.warn('blocked navigation away from the app')
    openExternalSafe(event.url)
  })
  // Only redirects of the main frame are stopped: frames within the page may show other sites.
  page.on('will-redirect', (event) => {
    if (event.isMainFrame && !isAppUrl(ctx, event.url)) event.preventDefault()
  })
  page.setWindowOpenHandler(({ url }) => {
    if (!isAppUrl(ctx, url)) openExternalSafe(url)
    return { action: 'deny' }
  })
  page.on('will-attach-webview', (event) => event.preventDefault())
}

/** Whether a message comes from this window's own page: from its top frame, which shows the application right now. */
export function isFrom(
  ctx: DesktopContext,
  window: BrowserWindow | null,
  { sender, senderFrame }: IpcMainEvent | IpcMainInvokeEvent,
): boolean {
  if (!window || window.isDestroyed() || sender !== window.webContents) return false
  return senderFrame !== null && senderFrame === sender.mainFrame && isAppUrl(ctx, senderFrame.url)
}
