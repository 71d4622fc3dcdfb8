/** Shortcuts that work everywhere on the system, and keys held to talk. To come: until then none is registered. */
import type { ShortcutBindings, ShortcutReport } from '@kelva/shared/desktopBridge'
import type { DesktopContext } from './context'

export interface Shortcuts {
  register(bindings: ShortcutBindings): ShortcutReport
  dispose(): void
}

export function createShortcuts(_ctx: DesktopContext): Shortcuts {
  const unset = { status: 'unset' } as const
  return {
    register: () => ({
      pushToTalk: { status: 'unset', mode: 'none' },
      toggleMute: unset,
      toggleDeafen: unset,
      toggleOverlay: unset,
      hookAvailable: false,
    }),
    dispose() {},
  }
}
