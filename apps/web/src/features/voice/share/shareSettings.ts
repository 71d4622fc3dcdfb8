/** Opens the dialog with the settings of the screen share. */
import { create } from 'zustand'
import type { ScreenShareOptions } from '../../../core/voice/screenShare'

/** Before a share begins, while it runs, or only to change the settings. */
export type ShareSettingsMode = 'start' | 'live' | 'prefs'

interface ShareSettingsState {
  mode: ShareSettingsMode | null
  /** The options that the caller has already chosen. */
  opts: ScreenShareOptions
}

const CLOSED: ShareSettingsState = { mode: null, opts: {} }

export const useShareSettingsStore = create<ShareSettingsState>()(() => CLOSED)

export const openShareSettings = (mode: ShareSettingsMode, opts: ScreenShareOptions = {}): void =>
  useShareSettingsStore.setState({ mode, opts })

export const closeShareSettings = (): void => useShareSettingsStore.setState(CLOSED)
