/** Requests of a conversation's view that the message store does not make. */

import type { PollVoteEvent, ServerMessage, Snowflake } from '@kelva/contract/records'
import { api, path } from '../../../core/server/api'

export function markMessageUnread(channelId: Snowflake, messageId: Snowflake): Promise<void> {
  return api.post(path`/channels/${channelId}/messages/${messageId}/unread`)
}

/** The vote as the gateway would announce it, if the answer contains it. Without options the vote is withdrawn. */
export function votePoll(
  channelId: Snowflake,
  messageId: Snowflake,
  optionIds: number[],
): Promise<PollVoteEvent | undefined> {
  const address = path`/channels/${channelId}/polls/${messageId}/answers`
  return optionIds.length > 0 ? api.put(address, { optionIds }) : api.delete(address)
}

export function endPoll(channelId: Snowflake, messageId: Snowflake): Promise<ServerMessage> {
  return api.post(path`/channels/${channelId}/polls/${messageId}/expire`)
}

/** Sends an announcement to the channels that follow this one. */
export function crosspostMessage(channelId: Snowflake, messageId: Snowflake): Promise<ServerMessage> {
  return api.post(path`/channels/${channelId}/messages/${messageId}/crosspost`)
}
