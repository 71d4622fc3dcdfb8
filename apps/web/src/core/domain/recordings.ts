/** What the platform allows for recordings of voice channels. */
export const RECORDING_LIMITS = {
  /** A recording stops by itself after four hours. */
  maxDurationMs: 14_400_000,
  retentionDays: 30,
  failedRetentionDays: 7,
  /** How many may run at once on the platform, unless its staff choose another number up to the highest. */
  concurrent: 4,
  concurrentMax: 10,
  /** How long an address to play or download a recording works. */
  urlTtlSec: 3600,
  pageSize: 25,
  pageSizeMax: 50,
} as const
