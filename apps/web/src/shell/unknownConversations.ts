/** Conversations that begin, or begin again after they were closed, with a message from somebody else. */

import type { DmChannel, Snowflake } from '@kelva/contract/records'
import { maxSnowflake } from '@kelva/contract/snowflake'
import { onEvents } from '../core/gateway/gateway'
import { useGatewayStore } from '../core/realtime/store'
import { api, path } from '../core/server/api'

interface Search {
  /** The newest message that is known of the conversation. */
  newest: Snowflake | null
  end: Promise<void>
}

const searches = new Map<Snowflake, Search>()

async function fetchConversation(channelId: Snowflake, search: Search): Promise<void> {
  const { me } = useGatewayStore.getState()
  try {
    const conversation = await api.get<DmChannel>(path`/channels/${channelId}`)
    const isConversation = conversation.type === 'DM' || conversation.type === 'GROUP_DM'
    if (!isConversation || useGatewayStore.getState().me?.id !== me?.id) return
    const { newest } = search
    const lastMessageId = newest
      ? maxSnowflake(conversation.lastMessageId ?? newest, newest)
      : conversation.lastMessageId
    useGatewayStore.getState().apply('CHANNEL_CREATE', { ...conversation, lastMessageId })
  } catch {
    // The next message asks again.
  } finally {
    searches.delete(channelId)
  }
}

/**
 * Makes sure that the store has a conversation from which a message may have come. Resolves when it has, or when that
 * has failed.
 */
export async function findConversation(channelId: Snowflake, messageId: Snowflake | null = null): Promise<void> {
  if (useGatewayStore.getState().privateChannels[channelId]) return
  let search = searches.get(channelId)
  if (search) search.newest = messageId ?? search.newest
  else {
    search = { newest: messageId, end: Promise.resolve() }
    searches.set(channelId, search)
    search.end = fetchConversation(channelId, search)
  }
  await search.end
}

/** Adds conversations that the store lacks when a message comes from them. Returns the function that ends it. */
export function watchUnknownConversations(): () => void {
  return onEvents({
    MESSAGE_CREATE({ id, channelId, communityId }) {
      if (!communityId) void findConversation(channelId, id)
    },
  })
}
