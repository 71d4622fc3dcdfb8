/** The voice panel: a small window above everything else while one is in voice. To come: until then there is none. */
import type { BrowserWindow } from 'electron'
import type { DesktopContext } from './context'

export interface VoiceOverlay {
  /** Follows the main window: the panel shows while that one does not, and ends with it. */
  attach(main: BrowserWindow): void
  toggle(): void
  resetPosition(): void
  dispose(): void
}

export function createVoiceOverlay(_ctx: DesktopContext): VoiceOverlay {
  return { attach() {}, toggle() {}, resetPosition() {}, dispose() {} }
}
