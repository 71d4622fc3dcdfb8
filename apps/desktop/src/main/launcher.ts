/** The small window that looks for updates before the main window opens. To come: until then the host starts at once. */
import type { DesktopContext } from './context'
import type { Updater } from './updater'

/** Resolves when the main window may open; never when the person quits or an update is being installed. */
export async function runLauncher(_ctx: DesktopContext, _updater: Updater, _options: { visible: boolean }) {}

export function closeSplashWindows() {}
