import { useEffect } from 'react'
import { create } from 'zustand'

interface DirtyState {
  dirty: boolean
  /** How often leaving was refused since the edits began. */
  alert: number
  setDirty: (dirty: boolean) => void
  nudge: () => void
}

/** Whether the section on screen has unsaved edits. One section at a time reports here. */
export const useDirtyStore = create<DirtyState>()((set) => ({
  dirty: false,
  alert: 0,
  setDirty: (dirty) =>
    set((state) => {
      if (state.dirty === dirty) return state
      return dirty ? { dirty } : { dirty, alert: 0 }
    }),
  nudge: () => set((state) => ({ alert: state.alert + 1 })),
}))

/** Reports a section's edits for as long as it is on screen. */
export function useDirtyFlag(dirty: boolean): void {
  useEffect(() => useDirtyStore.getState().setDirty(dirty), [dirty])
  useEffect(() => () => useDirtyStore.getState().setDirty(false), [])
}

/** Makes the unsaved bar shake and warn. */
export const nudgeUnsaved = (): void => useDirtyStore.getState().nudge()

/** True when there are unsaved edits; the caller must then stay. */
export function blockIfDirty(): boolean {
  const { dirty, nudge } = useDirtyStore.getState()
  if (dirty) nudge()
  return dirty
}

/** While active, Escape belongs to an interaction inside the settings screen and doesn't close it. */
export const settingsEscapeLock = { active: false }
