import type { IsoTime, RecordingMode, RecordingStatus, Snowflake } from './records'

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

/** A recording in a community's list, running or finished. */
export interface Recording {
  id: Snowflake
  channelId: Snowflake
  channelName: string
  mode: RecordingMode
  status: RecordingStatus
  startedAt: IsoTime
  startedBy: { displayName: string } | null
  durationMs: number | null
  /** In bytes. */
  size: number | null
  expiresAt: IsoTime | null
  stopReason: 'manual' | 'empty' | 'limit' | 'channel' | 'egress' | null
  canStop: boolean
  canDelete: boolean
  mimeType: string | null
}

export interface RecordingPage {
  recordings: Recording[]
  /** Where the next page begins; null after the last one. */
  next: string | null
}
