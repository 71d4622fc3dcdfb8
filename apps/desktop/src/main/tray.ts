/** The icon in the system's tray and its menu. To come: until then there is no tray. */
import type { DesktopContext } from './context'
import type { Updater } from './updater'

export interface TrayHandle {
  refresh(): void
  destroy(): void
}

/** Throws where the system has no tray; the host then goes on without one. */
export function createTray(_ctx: DesktopContext, _updater: Updater, _quit: () => void): TrayHandle {
  throw new Error('to come')
}
