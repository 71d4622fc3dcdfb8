/** Which tiles a voice room shows, and in which order. */
import type { Snowflake } from '@kelva/contract/records'
import type { VoiceSession } from '../../../core/voice/session'
import { featuredStream } from '../streamRules'

export interface TileEntry {
  /** `stream:` or `user:` and the user's identifier. */
  key: string
  userId: Snowflake
  kind: 'stream' | 'user'
}

export interface TileInput {
  userId: Snowflake
  joinedAt: string
  /** Shares the screen. */
  streaming: boolean
  camera: boolean
}

/** Whoever came first stands first, the user last. */
export const inRoomOrder = <One extends Pick<TileInput, 'userId' | 'joinedAt'>>(
  people: readonly One[],
  meId: Snowflake | null,
): One[] =>
  [...people].sort(
    (a, b) =>
      Number(a.userId === meId) - Number(b.userId === meId) ||
      compareTexts(a.joinedAt, b.joinedAt) ||
      compareTexts(a.userId, b.userId),
  )

/** Streams keep their place while the connection comes back, so that the room does not jump for a moment. */
export const showsStreams = ({ status }: VoiceSession) => status === 'connected' || status === 'reconnecting'

const compareTexts = (a: string, b: string) => (a < b ? -1 : a > b ? 1 : 0)

const entry = (kind: TileEntry['kind'], userId: Snowflake): TileEntry => ({ key: `${kind}:${userId}`, kind, userId })

/**
 * Streams first, the watched one before the others; then people as they came, the user last. Whoever shares the screen
 * without a camera is there as a stream only.
 */
export function buildTileList(
  inputs: readonly TileInput[],
  meId: Snowflake | null,
  watchedUserId: Snowflake | null,
): TileEntry[] {
  const sorted = inRoomOrder(inputs, meId)
  const streams = sorted.flatMap(({ streaming, userId }) => (streaming ? userId : []))
  const first = featuredStream(streams, watchedUserId)
  return [
    ...(first ? [first, ...streams.filter((userId) => userId !== first)] : []).map((userId) => entry('stream', userId)),
    ...sorted.filter(({ streaming, camera }) => !streaming || camera).map(({ userId }) => entry('user', userId)),
  ]
}
