/** The ways out: every one of them says so first, or the main window would hide instead of closing. */
import { app } from 'electron'
import type { DesktopContext } from './context'
import { relaunchArgs } from './startArgs'
import type { Updater } from './updater'

export function quit(ctx: DesktopContext) {
  ctx.quitting = true
  app.quit()
}

/** `link` is one that the next start has to follow. */
export function relaunch(ctx: DesktopContext, link: string | null = null) {
  const args = relaunchArgs(process.argv.slice(1))
  // A program that is a single file runs from a folder that is gone by then.
  const file = process.env.APPIMAGE ?? process.env.PORTABLE_EXECUTABLE_FILE
  app.relaunch({ args: link ? [...args, link] : args, ...(file && { execPath: file }) })
  quit(ctx)
}

/**
 * What a person means by it. An update that waits for the end of the program is installed first: its installer would
 * otherwise end the new start.
 */
export function restart(ctx: DesktopContext, updater: Updater) {
  const startAnew = () => relaunch(ctx)
  if (ctx.prefs.autoInstallUpdates) updater.install(startAnew)
  else startAnew()
}
