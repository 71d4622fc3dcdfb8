/** Asks for the dialog with which the user sets how their screen is shared. */
import { create } from 'zustand'
import type { ScreenShareOptions } from '../../../core/voice/screenShare'

/** Before a share begins, while it runs, or for the next one. */
export type ShareSettingsMode = 'start' | 'live' | 'prefs'

interface ShareSettingsState {
  mode: ShareSettingsMode | null
  /** What the share is to be like, as far as whoever opened the dialog has decided it. */
  opts: ScreenShareOptions
}

const CLOSED: ShareSettingsState = { mode: null, opts: {} }

export const useShareSettingsStore = create<ShareSettingsState>()(() => CLOSED)

export const openShareSettings = (mode: ShareSettingsMode, opts: ScreenShareOptions = {}): void =>
  useShareSettingsStore.setState({ mode, opts })

export const closeShareSettings = (): void => useShareSettingsStore.setState(CLOSED)
