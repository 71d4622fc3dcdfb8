/** How the user shares the screen, and who asks what to share. The voice runtime does the sharing. */
import { createStore } from 'zustand/vanilla'
import { readStoredJson, writeStoredJson } from '../frame/uiPrefs'

const SHARE_KEY = 'kelva.voice.share'
/** Where the desktop application kept the same choices before; read only. */
const FORMER_SHARE_KEY = 'kelva.desktop.share'

export const SHARE_RESOLUTIONS = ['720p', '1080p', 'source'] as const
export type ShareResolution = (typeof SHARE_RESOLUTIONS)[number]

export const SHARE_FPS = [15, 30, 60] as const
export type ShareFps = (typeof SHARE_FPS)[number]

export const isShareResolution = (value: unknown): value is ShareResolution =>
  (SHARE_RESOLUTIONS as readonly unknown[]).includes(value)
export const isShareFps = (value: unknown): value is ShareFps => (SHARE_FPS as readonly unknown[]).includes(value)

export interface SharePrefs {
  /** What matters more when the connection is weak: fluent motion, or detail such as small text. */
  hint: 'motion' | 'detail'
  /** Shares the sound of the tab or the computer as well. */
  audio: boolean
  resolution: ShareResolution
  fps: ShareFps
}

export interface ScreenShareOptions {
  contentHint?: SharePrefs['hint']
  audio?: boolean
  resolution?: ShareResolution
  fps?: ShareFps
  /** The user has chosen already and is not asked again. */
  picked?: boolean
}

const readRecord = (key: string) => readStoredJson<Record<string, unknown>>(key, {})

function loadSharePrefs(): SharePrefs {
  const { hint, audio, resolution, fps } = { ...readRecord(FORMER_SHARE_KEY), ...readRecord(SHARE_KEY) }
  return {
    hint: hint === 'detail' ? 'detail' : 'motion',
    audio: audio !== false,
    resolution: isShareResolution(resolution) ? resolution : '1080p',
    fps: isShareFps(fps) ? fps : 30,
  }
}

/** Remembers the choices of the last screen share on this device. */
export const SharePrefsStore = createStore<SharePrefs & { set(patch: Partial<SharePrefs>): void }>()((set, get) => ({
  ...loadSharePrefs(),
  set: (patch) => {
    set(patch)
    const { hint, audio, resolution, fps } = get()
    writeStoredJson(SHARE_KEY, { hint, audio, resolution, fps })
  },
}))

export type ScreenSharePicker = (options: ScreenShareOptions) => void

let picker: ScreenSharePicker | null = null

/** Registers what lets the user choose before a share begins; null removes it. */
export function setScreenSharePicker(next: ScreenSharePicker | null): void {
  picker = next
}

export const screenSharePicker = (): ScreenSharePicker | null => picker
