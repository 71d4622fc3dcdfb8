/** Conversations that begin, or begin again after they were closed, with a message from somebody else. */

import { maxSnowflake } from '../core/domain/snowflake'
import { subscribeDispatch } from '../core/gateway/gateway'
import { useGatewayStore } from '../core/realtime/store'
import type { DmChannel, ServerMessage, Snowflake } from '../core/records'
import { api, path } from '../core/server/api'

/** The newest message of each conversation that is being asked for. */
const asked = new Map<Snowflake, Snowflake>()

async function fetchConversation(channelId: Snowflake, messageId: Snowflake): Promise<void> {
  const { me, privateChannels } = useGatewayStore.getState()
  if (privateChannels[channelId]) return
  const isAsked = asked.has(channelId)
  asked.set(channelId, messageId)
  if (isAsked) return
  try {
    const conversation = await api.get<DmChannel>(path`/channels/${channelId}`)
    const isConversation = conversation.type === 'DM' || conversation.type === 'GROUP_DM'
    if (!isConversation || useGatewayStore.getState().me?.id !== me?.id) return
    const newest = asked.get(channelId) ?? messageId
    const lastMessageId = maxSnowflake(conversation.lastMessageId ?? newest, newest)
    useGatewayStore.getState().apply('CHANNEL_CREATE', { ...conversation, lastMessageId })
  } catch {
    // The next message asks again.
  } finally {
    asked.delete(channelId)
  }
}

/** Adds every conversation to the store that a message names and the store lacks. Returns the function that ends it. */
export function watchUnknownConversations(): () => void {
  return subscribeDispatch((event, data) => {
    if (event !== 'MESSAGE_CREATE') return
    const { id, channelId, communityId } = data as ServerMessage
    if (!communityId) void fetchConversation(channelId, id)
  })
}
