import type { IsoTime, RecordingMode, RecordingStatus, Snowflake } from '../../../core/records'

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
