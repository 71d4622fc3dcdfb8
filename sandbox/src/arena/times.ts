/** Units for the arena's settings, and the times that are not among the settings. */

export const SECOND_MS = 1000
export const MINUTE_MS = 60 * SECOND_MS
export const HOUR_MS = 60 * MINUTE_MS
export const DAY_MS = 24 * HOUR_MS

/** For this long, a declined match lengthens the wait after the next one. */
export const DECLINE_MEMORY_MS = DAY_MS
/** After this time a match counts as begun, even if somebody is missing. */
export const GATHER_MS = 2 * MINUTE_MS
