import type { Snowflake } from '@kelva/contract/records'
import { joinVoice, startCall } from '../../voice'

/** Joins the voice beside a film. A conversation in which nobody calls yet is rung first. */
export function joinSalonVoice(
  channelId: Snowflake,
  communityId: Snowflake | null,
  isCallOngoing: boolean,
): Promise<void> {
  return communityId || isCallOngoing ? joinVoice(channelId) : startCall(channelId)
}
