/** The arena's times that are not among its settings. */
import { DAY_MS, MINUTE_MS } from '@kelva/contract/durations'

/** For this long, a declined match lengthens the wait after the next one. */
export const DECLINE_MEMORY_MS = DAY_MS
/** After this time a match counts as begun, even if somebody is missing. */
export const GATHER_MS = 2 * MINUTE_MS
