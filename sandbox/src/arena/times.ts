/** Units for the times among the arena's settings, and the times that nobody sets. */

export const SECOND_MS = 1000
export const MINUTE_MS = 60 * SECOND_MS
export const HOUR_MS = 60 * MINUTE_MS
export const DAY_MS = 24 * HOUR_MS

/** For so long a declined match makes the next one dearer. */
export const DECLINE_MEMORY_MS = DAY_MS
/** A team has begun by then, whoever is missing. */
export const GATHER_MS = 2 * MINUTE_MS
