/** The messages between the voice panel's page and the host. */
import type { OverlayState } from '@kelva/shared/desktopBridge'

export interface OverlayView {
  state: OverlayState
  /** The person wants to see only who speaks. */
  speakingOnly: boolean
}

export type OverlayCommand = 'ready' | 'toggleMute' | 'toggleDeafen' | 'leave' | 'open' | 'hide'

/** `kelvaOverlay`, as the page finds it. */
export interface OverlayBridge {
  /** Also reports to the host that the page can render. */
  onView(listener: (view: OverlayView) => void): () => void
  command(type: OverlayCommand): void
  /** The height that the page needs, in px. */
  resize(height: number): void
}
