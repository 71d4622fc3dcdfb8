/** Places in voice rooms: who is who in the media room, what they may do there, and how the server ends or moves them. */
import type { Snowflake } from './records'

const COMPANION_SUFFIX = '~v'

/**
 * Everybody is in the media room under their user identifier; when the phone's native connection carries the voice, the
 * page joins beside it as the companion.
 */
export const companionIdentity = (userId: Snowflake): string => userId + COMPANION_SUFFIX

export function parseParticipantIdentity(identity: string): { userId: Snowflake; companion: boolean } {
  const companion = identity.endsWith(COMPANION_SUFFIX)
  return { userId: companion ? identity.slice(0, -COMPANION_SUFFIX.length) : identity, companion }
}

export interface VoiceGrants {
  canSpeak: boolean
  canVideo: boolean
  canStream: boolean
  voiceActivity: boolean
  stageModerator: boolean
}

/** What the server tells one device to do with its connection to the media room. */
export type VoiceServerUpdate = { connectionId: string } & (
  | { kind: 'refresh' }
  | { kind: 'move'; channelId: Snowflake; by?: { id: Snowflake; name: string } | null }
  | { kind: 'disconnect'; reason: string }
)
