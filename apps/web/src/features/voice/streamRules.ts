/** Shared screens of a room: which one is watched, which one the room puts first, and how loud each of them is. */

import type { Snowflake } from '@kelva/contract/records'
import { DEFAULT_STREAM_VIEW_PREFS, type VoiceSession } from '../../core/voice/session'

/** The one that the room shows large, and of which its bar speaks. `sharers` are in the room's order. */
export function featuredStream(sharers: readonly Snowflake[], watching: Snowflake | null): Snowflake | null {
  return sharers.find((userId) => userId === watching) ?? sharers[0] ?? null
}

/**
 * Which of the others' streams to watch in the room: the same one as long as it goes on, then one that the user has not
 * seen yet, then one that they put aside. What they have stopped stays stopped.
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

/** How loud somebody's stream is for the user, in percent; what they have left is silent until they return to it. */
export function streamVolume(
  userId: Snowflake,
  { leftStreams, streamMuted, streamPrefs }: Pick<VoiceSession, 'leftStreams' | 'streamMuted' | 'streamPrefs'>,
): number {
  if (streamMuted || userId in leftStreams) return 0
  return (streamPrefs[userId] ?? DEFAULT_STREAM_VIEW_PREFS).volume
}
