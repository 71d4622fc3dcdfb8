/**
 * The viewer's own copy of the film, and its subtitles. They never leave this device: others learn the length and a digest,
 * which tell whether everybody has the same film.
 */

import type { FileFingerprint } from '@kelva/contract/cinema'
import type { Snowflake } from '@kelva/contract/records'
import { create } from 'zustand'
import { onAccountChange } from '../../../core/account/accountReset'
import { reportReadiness } from '../reportReadiness'
import { fileFingerprint, probeFileDuration } from './filmFile'
import { parseSubtitles, type SubtitleCue } from './subtitles'

export const SUBTITLE_LABELS = ['tr', 'en', 'other'] as const

const MAX_SUBTITLE_BYTES = 5 * 1024 * 1024
const MAX_OFFSET_MS = 10_000

export type LocalFileState =
  | { kind: 'none' }
  | { kind: 'checking'; name: string }
  /** `url` is an object address, valid until the file is replaced or forgotten. */
  | { kind: 'ready'; name: string; url: string; durationMs: number; fingerprint: FileFingerprint }
  | { kind: 'error'; name: string; error: 'unreadable' | 'unsupported' }

interface LocalFiles {
  /** The salon that they belong to. */
  salonId: Snowflake | null
  file: LocalFileState
  cues: SubtitleCue[] | null
  subtitleName: string | null
  /** The subtitles' language, which the other members see. */
  subtitleLabel: string | null
  /** Positive values show subtitles later. */
  offsetMs: number
}

interface LocalFileOperations {
  pickFile: (salonId: Snowflake, file: File) => Promise<void>
  /** Returns false, and keeps the earlier subtitles, when the file contains none. */
  pickSubtitles: (file: File) => Promise<boolean>
  clearSubtitles: () => void
  setLabel: (salonId: Snowflake, label: string | null) => void
  setOffset: (offsetMs: number) => void
  /** Forgets everything, unless it belongs to the given salon. */
  reset: (salonId?: Snowflake) => void
}

const EMPTY: LocalFiles = {
  salonId: null,
  file: { kind: 'none' },
  cues: null,
  subtitleName: null,
  subtitleLabel: null,
  offsetMs: 0,
}

// Numbers the choices: a check or reading is ignored after a newer choice or another salon.
let filePick = 0
let subtitlePick = 0

async function readSubtitles(file: File): Promise<SubtitleCue[]> {
  if (file.size > MAX_SUBTITLE_BYTES) return []
  const bytes = await file.arrayBuffer()
  try {
    return parseSubtitles(new TextDecoder('utf-8', { fatal: true }).decode(bytes))
  } catch {
    // The encoding of older Turkish subtitles.
    return parseSubtitles(new TextDecoder('windows-1254').decode(bytes))
  }
}

export const useLocalFileStore = create<LocalFiles & LocalFileOperations>()((set, get) => {
  const release = () => {
    const { file } = get()
    if (file.kind === 'ready') URL.revokeObjectURL(file.url)
  }

  return {
    ...EMPTY,

    pickFile: async (salonId, file) => {
      filePick += 1
      const pick = filePick
      const { name, size: sizeBytes } = file
      release()
      set({ salonId, file: { kind: 'checking', name } })
      reportReadiness(salonId, { readyState: 'loading' })
      const url = URL.createObjectURL(file)
      try {
        const [durationMs, sampleHash] = await Promise.all([probeFileDuration(url), fileFingerprint(file)])
        if (pick !== filePick) return URL.revokeObjectURL(url)
        const fingerprint = { durationMs, sizeBytes, sampleHash }
        set({ file: { kind: 'ready', name, url, durationMs, fingerprint } })
        reportReadiness(salonId, { readyState: 'ready', fingerprint, subtitleLabel: get().subtitleLabel })
      } catch (failure) {
        URL.revokeObjectURL(url)
        if (pick !== filePick) return
        // Only the player can report an unknown format; every other failure means an unreadable file.
        const isUnsupported = failure instanceof Error && failure.message === 'unsupported'
        set({ file: { kind: 'error', name, error: isUnsupported ? 'unsupported' : 'unreadable' } })
        reportReadiness(salonId, { readyState: 'waiting' })
      }
    },

    pickSubtitles: async (file) => {
      subtitlePick += 1
      const pick = subtitlePick
      const cues = await readSubtitles(file).catch(() => [])
      if (cues.length === 0) return false
      if (pick === subtitlePick) set({ cues, subtitleName: file.name, offsetMs: 0 })
      return true
    },

    clearSubtitles: () => {
      subtitlePick += 1
      set({ cues: null, subtitleName: null, offsetMs: 0 })
    },

    setLabel: (salonId, subtitleLabel) => {
      set({ subtitleLabel })
      const { file } = get()
      reportReadiness(
        salonId,
        file.kind === 'ready'
          ? { readyState: 'ready', subtitleLabel, fingerprint: file.fingerprint }
          : { readyState: file.kind === 'checking' ? 'loading' : 'waiting', subtitleLabel },
      )
    },

    setOffset: (offsetMs) => set({ offsetMs: Math.min(MAX_OFFSET_MS, Math.max(-MAX_OFFSET_MS, Math.round(offsetMs))) }),

    reset: (salonId) => {
      if (salonId !== undefined && salonId === get().salonId) return
      filePick += 1
      subtitlePick += 1
      release()
      set({ ...EMPTY, salonId: salonId ?? null })
    },
  }
})

onAccountChange(() => useLocalFileStore.getState().reset())
