/** Shared screens of a room: the watched one, the first one in the room, and their volumes. */

import type { Snowflake } from '@kelva/contract/records'
import { DEFAULT_STREAM_VIEW_PREFS, type VoiceSession } from '../../core/voice/session'

/** The stream that the room shows large and that its bar controls. `sharers` are in the room's order. */
export function featuredStream(sharers: readonly Snowflake[], watching: Snowflake | null): Snowflake | null {
  return sharers.find((userId) => userId === watching) ?? sharers[0] ?? null
}

/**
 * Which stream to watch in the room: the present one while it continues, then one that the user has not seen yet, then
 * one that they put aside. Stopped streams stay stopped.
 */
export function streamToWatch(
  sharers: readonly Snowflake[],
  { watching, leftStreams }: Pick<VoiceSession, 'watching' | 'leftStreams'>,
): Snowflake | null {
  return (
    sharers.find((userId) => userId === watching) ??
    sharers.find((userId) => !(userId in leftStreams)) ??
    sharers.find((userId) => leftStreams[userId] === 'aside') ??
    null
  )
}

/** The volume of somebody's stream for the user, in percent; 0 for a stream that the user has left. */
export function streamVolume(
  userId: Snowflake,
  { leftStreams, streamMuted, streamPrefs }: Pick<VoiceSession, 'leftStreams' | 'streamMuted' | 'streamPrefs'>,
): number {
  if (streamMuted || userId in leftStreams) return 0
  return (streamPrefs[userId] ?? DEFAULT_STREAM_VIEW_PREFS).volume
}
