/** How the user shares the screen, and who asks what to share. The voice runtime does the sharing. */
import { createStore } from 'zustand/vanilla'
import { readStoredJson, writeStoredJson } from '../host/storage'

const SHARE_KEY = 'kelva.voice.share'
/** The desktop application's earlier storage of the same choices; read only. */
const FORMER_SHARE_KEY = 'kelva.desktop.share'

export const SHARE_RESOLUTIONS = ['720p', '1080p', 'source'] as const
export type ShareResolution = (typeof SHARE_RESOLUTIONS)[number]

export const SHARE_FPS = [15, 30, 60] as const
export type ShareFps = (typeof SHARE_FPS)[number]

export const isShareResolution = (value: unknown): value is ShareResolution =>
  (SHARE_RESOLUTIONS as readonly unknown[]).includes(value)
export const isShareFps = (value: unknown): value is ShareFps => (SHARE_FPS as readonly unknown[]).includes(value)

export interface SharePrefs {
  /** The priority on a weak connection: fluent motion, or detail such as small text. */
  hint: 'motion' | 'detail'
  /** Shares the sound of the tab or the computer as well. */
  audio: boolean
  resolution: ShareResolution
  fps: ShareFps
}

// ── Qualities ───────────────────────────────────────────────────────────────────────────────────────────────────────

/** The most that the sharp layer may send, in bit/s. */
const SHARE_BITRATES: Record<ShareResolution, Record<ShareFps, number>> = {
  '720p': { 15: 1_500_000, 30: 2_000_000, 60: 3_000_000 },
  '1080p': { 15: 2_500_000, 30: 5_000_000, 60: 7_000_000 },
  source: { 15: 4_000_000, 30: 7_000_000, 60: 9_000_000 },
}

/** Without a limit the capture keeps the size of what is shared. */
const CAPTURE_LIMITS: Record<ShareResolution, { width: number; height: number }> = {
  '720p': { width: 1280, height: 720 },
  '1080p': { width: 1920, height: 1080 },
  source: { width: 0, height: 0 },
}

const LOW_LAYER_FPS = 30

interface ScreenSharePreset {
  resolution: { width: number; height: number; frameRate: number }
  encoding: { maxBitrate: number; maxFramerate: number }
  /** The smaller picture for viewers who ask for less. */
  lowLayer: { width: number; height: number; maxBitrate: number; maxFramerate: number }
}

export function sharePreset(resolution: ShareResolution = '1080p', fps: ShareFps = 30): ScreenSharePreset {
  const isFluent = fps >= LOW_LAYER_FPS
  const lowLayer =
    resolution === '720p'
      ? { width: 640, height: 360, maxBitrate: isFluent ? 600_000 : 400_000 }
      : { width: 1280, height: 720, maxBitrate: isFluent ? 2_000_000 : 1_500_000 }
  return {
    resolution: { ...CAPTURE_LIMITS[resolution], frameRate: fps },
    encoding: { maxBitrate: SHARE_BITRATES[resolution][fps], maxFramerate: fps },
    lowLayer: { ...lowLayer, maxFramerate: Math.min(fps, LOW_LAYER_FPS) },
  }
}

/** The frame rates on offer. Browsers manage 60 frames a second only for small pictures; the desktop host always. */
export function shareFpsOptions(resolution: ShareResolution, allows60Always: boolean): ShareFps[] {
  return SHARE_FPS.filter((fps) => fps < 60 || allows60Always || resolution === '720p')
}

/** The wanted frame rate, or the nearest one on offer below it. */
export function clampShareFps(resolution: ShareResolution, wanted: number, allows60Always: boolean): ShareFps {
  const options = shareFpsOptions(resolution, allows60Always)
  return options.findLast((fps) => fps <= wanted) ?? options[0]!
}

/** "1080p · 30 FPS"; the caller names the source's own size. */
export function shareQualityLabel(resolution: string, fps: number, sourceLabel: string): string {
  return `${resolution === 'source' ? sourceLabel : resolution} · ${fps} FPS`
}

// ── Choices and the picker ──────────────────────────────────────────────────────────────────────────────────────────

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

type ScreenSharePicker = (options: ScreenShareOptions) => void

let picker: ScreenSharePicker | null = null

/** Registers what lets the user choose before a share begins; null removes it. */
export function setScreenSharePicker(next: ScreenSharePicker | null): void {
  picker = next
}

export const screenSharePicker = (): ScreenSharePicker | null => picker
