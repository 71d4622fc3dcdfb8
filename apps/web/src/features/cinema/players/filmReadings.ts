import { create } from 'zustand'

/** What moves with the film, apart from all that changes rarely, so that only those who show it draw again. */
export interface FilmReadings {
  positionMs: number
  /** Player less expected position; null while the film stands. */
  driftMs: number | null
  buffering: boolean
}

export const NO_READINGS: FilmReadings = { positionMs: 0, driftMs: null, buffering: false }

export const createReadings = () => create<FilmReadings>()(() => NO_READINGS)
