/** The tiles of a voice room, and their order. */
import type { Snowflake } from '@kelva/contract/records'
import type { VoiceSession } from '../../../core/voice/session'
import { featuredStream } from '../streamRules'

export interface TileEntry {
  /** `stream:` or `user:`, followed by the user's identifier. */
  key: string
  userId: Snowflake
  kind: 'stream' | 'user'
}

export interface TileInput {
  userId: Snowflake
  joinedAt: string
  /** The person shares their screen. */
  streaming: boolean
  camera: boolean
}

/** In the order in which people came, with the user last. */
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

/** Streams keep their place during a reconnection, so that the tiles do not move for a moment. */
export const showsStreams = ({ status }: VoiceSession) => status === 'connected' || status === 'reconnecting'

const compareTexts = (a: string, b: string) => (a < b ? -1 : a > b ? 1 : 0)

const entry = (kind: TileEntry['kind'], userId: Snowflake): TileEntry => ({ key: `${kind}:${userId}`, kind, userId })

/**
 * Streams first, beginning with the watched one; then people as they came, the user last. A person who shares the
 * screen without a camera has only the stream's tile.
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
