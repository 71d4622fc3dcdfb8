/** Links of the application's own scheme. They wait until the page can follow them. */
import { existsSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { DEEP_LINK_SCHEME, parseDeepLink } from '@kelva/shared/deepLinks'
import { app, type BrowserWindow, ipcMain } from 'electron'
import { IPC } from '../ipc'
import type { DesktopContext } from './context'
import { log } from './log'
import { isFrom } from './pages'

export interface DeepLinks {
  handleDeepLink(link: string | null): void
  /** From now on the pages of this window follow the links. */
  attach(main: BrowserWindow): void
}

export function createDeepLinks(ctx: DesktopContext): DeepLinks {
  let rendererReady = false
  let pendingLinks: string[] = []

  ipcMain.on(IPC.rendererReady, (event) => {
    if (!isFrom(ctx, ctx.main, event)) return
    rendererReady = true
    for (const path of pendingLinks) ctx.send(IPC.deepLink, path)
    pendingLinks = []
  })

  return {
    handleDeepLink(link) {
      const path = link && parseDeepLink(link)
      if (!path) return
      // Only the kind of the link is logged, since the rest of it is private.
      log.info(`deep link → /${path.split('/')[1]}`)
      if (!rendererReady || !ctx.main) {
        pendingLinks.push(path)
        return
      }
      ctx.send(IPC.deepLink, path)
      ctx.showMain()
    },
    attach(main) {
      main.webContents
        .on('did-start-navigation', ({ isMainFrame, isSameDocument }) => {
          if (isMainFrame && !isSameDocument) rendererReady = false
        })
        .on('render-process-gone', () => {
          rendererReady = false
        })
    },
  }
}

export function registerProtocolClient(ctx: DesktopContext) {
  if (!ctx.packaged || ctx.store) return
  if (ctx.platform === 'win32' && !existsSync(join(dirname(process.execPath), `Uninstall ${app.getName()}.exe`))) {
    log.info(`${DEEP_LINK_SCHEME}:// not registered: not an installed copy`)
    return
  }
  if (!app.isDefaultProtocolClient(DEEP_LINK_SCHEME)) app.setAsDefaultProtocolClient(DEEP_LINK_SCHEME)
}
