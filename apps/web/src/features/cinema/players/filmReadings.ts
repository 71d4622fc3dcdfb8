import { create } from 'zustand'

/** What changes with the film, kept apart from the rest, so that only components that show it render again. */
export interface FilmReadings {
  positionMs: number
  /** The player's position minus the expected one; null while the film is paused. */
  driftMs: number | null
  buffering: boolean
}

export const NO_READINGS: FilmReadings = { positionMs: 0, driftMs: null, buffering: false }

export const createReadings = () => create<FilmReadings>()(() => NO_READINGS)
