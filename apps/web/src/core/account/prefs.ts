import { THEME_PREFERENCES, type ThemePreference } from '@kelva/tokens/themes'
import { create } from 'zustand'
import { readStoredJson, writeStoredJson } from '../host/storage'

const PREFS_KEY = 'kelva.prefs'

const MOTIONS = ['system', 'reduce', 'full'] as const

export type MotionPreference = (typeof MOTIONS)[number]

interface Prefs {
  theme: ThemePreference
  motion: MotionPreference
}

interface PrefsState extends Prefs {
  setTheme(theme: ThemePreference): void
  setMotion(motion: MotionPreference): void
}

function readPrefs(): Prefs {
  const stored = readStoredJson<Partial<Record<string, unknown>> | null>(PREFS_KEY, null)
  return {
    theme: THEME_PREFERENCES.find((theme) => theme === stored?.theme) ?? 'midnight',
    motion: MOTIONS.find((motion) => motion === stored?.motion) ?? 'system',
  }
}

/** Theme and motion, kept in the browser so that the page looks right before the settings record arrives. */
export const usePrefsStore = create<PrefsState>()((set, get) => {
  const change = (changes: Partial<Prefs>) => {
    set(changes)
    const { theme, motion } = get()
    writeStoredJson(PREFS_KEY, { theme, motion })
  }
  return {
    ...readPrefs(),
    setTheme: (theme) => change({ theme }),
    setMotion: (motion) => change({ motion }),
  }
})
