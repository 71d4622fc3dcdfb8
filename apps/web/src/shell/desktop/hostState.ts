/** The host's last report about itself, for the title bar and the settings. */
import type { DetectedGame, ShortcutReport, UpdateState, WindowState } from '@kelva/shared/desktopBridge'
import { create } from 'zustand'
import type { ScreenShareOptions } from '../../core/voice/screenShare'

export const useDesktopWindow = create<WindowState>()(() => ({
  maximized: false,
  focused: true,
  fullscreen: false,
  canGoBack: false,
  canGoForward: false,
}))

export const useDesktopUpdate = create<{ state: UpdateState | null }>()(() => ({ state: null }))

/** The result of the last registration of the global shortcuts. */
export const useDesktopShortcuts = create<{ report: ShortcutReport | null }>()(() => ({ report: null }))

export const useDesktopGame = create<{ game: DetectedGame | null }>()(() => ({ game: null }))

interface ScreenPickerState {
  open: boolean
  opts: ScreenShareOptions
  /** The host asked, for a capture that has begun already. */
  fromRequest: boolean
}

export const CLOSED_SCREEN_PICKER: ScreenPickerState = { open: false, opts: {}, fromRequest: false }

export const useScreenPicker = create<ScreenPickerState>()(() => CLOSED_SCREEN_PICKER)
