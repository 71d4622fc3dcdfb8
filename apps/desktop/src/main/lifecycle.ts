/** How the host starts, starts anew and ends. */
import { app } from 'electron'
import type { DesktopContext } from './context'
import { isDeepLink } from './deepLinks'

/** The host passes this to itself when it starts at login and is to stay out of sight. */
export const HIDDEN_ARG = '--hidden'
/** Start-up entries that others made say so; such a start hides only when the person wants that. */
export const LOGIN_ITEM_ARG = '--login-item'

export const startsHidden = (args: readonly string[], startMinimized: boolean) =>
  args.includes(HIDDEN_ARG) || (startMinimized && args.includes(LOGIN_ITEM_ARG))

/** Whoever asks for a restart wants to see the application, and not an old link once more. */
export const relaunchArgs = (args: readonly string[]) =>
  args.filter((argument) => argument !== HIDDEN_ARG && argument !== LOGIN_ITEM_ARG && !isDeepLink(argument))

export function relaunch(ctx: DesktopContext) {
  // An AppImage runs from a folder that is gone by then.
  const image = process.env.APPIMAGE
  app.relaunch({ args: relaunchArgs(process.argv.slice(1)), ...(image && { execPath: image }) })
  quit(ctx)
}

export function quit(ctx: DesktopContext) {
  ctx.quitting = true
  app.quit()
}
