import type { ServerMessage, Snowflake } from '@kelva/contract/records'
import { api, path } from '../../../core/server/api'

/** The server gives single messages only with their neighbours. */
const WITH_NEIGHBOURS = 3

export async function fetchMessage(
  channelId: Snowflake,
  messageId: Snowflake,
  signal: AbortSignal,
): Promise<ServerMessage | null> {
  const query = { around: messageId, limit: WITH_NEIGHBOURS }
  const messages = await api.get<ServerMessage[]>(path`/channels/${channelId}/messages`, { query, signal })
  return messages.find(({ id }) => id === messageId) ?? null
}
