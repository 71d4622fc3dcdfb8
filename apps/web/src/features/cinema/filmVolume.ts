/** How loud this person's films are, on this device. */
import type { Snowflake } from '@kelva/contract/records'

const FULL_VOLUME = 100
/** The volume when somebody unmutes a film whose volume is 0. */
export const AUDIBLE_VOLUME = 50
const volumeKey = (userId: Snowflake | null) => `kelva.cinema.volume.${userId ?? 'anon'}`

/** A volume in whole percent. */
export function clampFilmVolume(volume: number): number {
  return Number.isFinite(volume) ? Math.min(100, Math.max(0, Math.round(volume))) : FULL_VOLUME
}

/** What a player is set to, 0 to 1; `level` is how far the film is lowered while people talk. */
export function filmVolume(volume: number, muted: boolean, level = 1): number {
  return muted ? 0 : (clampFilmVolume(volume) / 100) * Math.min(1, Math.max(0, level))
}

export function readFilmVolume(userId: Snowflake | null): number {
  try {
    const stored = localStorage.getItem(volumeKey(userId))
    return stored?.trim() ? clampFilmVolume(Number(stored)) : FULL_VOLUME
  } catch {
    return FULL_VOLUME
  }
}

export function writeFilmVolume(userId: Snowflake | null, volume: number): void {
  try {
    localStorage.setItem(volumeKey(userId), String(clampFilmVolume(volume)))
  } catch {
    // Without storage it lasts as long as the page.
  }
}
