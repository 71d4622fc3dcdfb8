/** The ways to end the host. Each of them sets `quitting` first, or the main window would hide instead of closing. */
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
  // A single-file program runs from a temporary folder that is gone by then, so the file itself is started.
  const file = process.env.APPIMAGE ?? process.env.PORTABLE_EXECUTABLE_FILE
  app.relaunch({ args: link ? [...args, link] : args, ...(file && { execPath: file }) })
  quit(ctx)
}

/**
 * A restart that the person asks for. It first installs a downloaded update, whose installer would otherwise run when
 * the program ends, and end the new one.
 */
export function restart(ctx: DesktopContext, updater: Updater) {
  const startAnew = () => relaunch(ctx)
  if (ctx.prefs.autoInstallUpdates) updater.install(startAnew)
  else startAnew()
}
