import type { Snowflake } from '@kelva/contract/records'
import { joinVoice, startCall } from '../../voice'

/** Joins the voice room beside a film. In a conversation without a call this starts one. */
export function joinSalonVoice(
  channelId: Snowflake,
  communityId: Snowflake | null,
  isCallOngoing: boolean,
): Promise<void> {
  return communityId || isCallOngoing ? joinVoice(channelId) : startCall(channelId)
}
