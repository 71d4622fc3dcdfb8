/** The ways out: every one of them says so first, or the main window would hide instead of closing. */
import { app } from 'electron'
import type { DesktopContext } from './context'
import { relaunchArgs } from './startArgs'

export function quit(ctx: DesktopContext) {
  ctx.quitting = true
  app.quit()
}

export function relaunch(ctx: DesktopContext) {
  // An AppImage runs from a folder that is gone by then.
  const image = process.env.APPIMAGE
  app.relaunch({ args: relaunchArgs(process.argv.slice(1)), ...(image && { execPath: image }) })
  quit(ctx)
}
