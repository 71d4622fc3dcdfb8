/** Changes to one channel. Whatever comes back is taken into the realtime state. */
import { subscribeDispatch } from '../../../core/gateway/gateway'
import { useGatewayStore } from '../../../core/realtime/store'
import type { Channel, Snowflake } from '../../../core/records'
import { api, path } from '../../../core/server/api'
import type { OverwriteRequest } from './overwrites'

/**
 * Events may be faster than the answer, and tell more: of what somebody else changed after it, or that the user has just
 * lost the channel. So the answer counts only where nothing has been heard of the channel since.
 */
async function takeIn(channelId: Snowflake, change: () => Promise<Channel | undefined>): Promise<void> {
  const actorId = useGatewayStore.getState().me?.id
  let isTold = false
  const stopListening = subscribeDispatch((type, data) => {
    const isAboutIt = /^CHANNEL_(?:UPDATE|DELETE)$/.test(type) && (data as Channel).id === channelId
    isTold ||= isAboutIt || type === 'READY'
  })
  try {
    const answer = await change()
    const { channels, me, apply } = useGatewayStore.getState()
    const known = channels[channelId]
    if (!answer || !known || isTold || me?.id !== actorId) return
    // Messages have been coming in all the while.
    apply('CHANNEL_UPDATE', { ...answer, lastMessageId: known.lastMessageId })
  } finally {
    stopListening()
  }
}

export const patchChannel = (channelId: Snowflake, body: Partial<Channel>) =>
  takeIn(channelId, () => api.patch<Channel>(path`/channels/${channelId}`, body))

/** Gives the channel the overwrites of its category in place of its own. */
export const syncWithCategory = (channelId: Snowflake) =>
  takeIn(channelId, () => api.patch<Channel>(path`/channels/${channelId}`, { syncWithCategory: true }))

/** One after another, since each may decide whether the next is allowed. The first failure ends it. */
export function saveOverwrites(channelId: Snowflake, requests: readonly OverwriteRequest[]): Promise<void> {
  const actorId = useGatewayStore.getState().me?.id
  return takeIn(channelId, async () => {
    let answer: Channel | undefined
    for (const request of requests) {
      // Nothing goes out in the name of whoever has signed in since.
      if (useGatewayStore.getState().me?.id !== actorId) return
      const address = path`/channels/${channelId}/permissions/${request.targetId}`
      if (request.method === 'PUT') answer = await api.put<Channel>(address, request.body)
      else {
        await api.delete(address)
        answer = undefined
      }
    }
    // All is saved, whether it can be read again or not. The user may have given up their own access.
    if (answer || !useGatewayStore.getState().channels[channelId]) return answer
    return api.get<Channel>(path`/channels/${channelId}`).catch(() => undefined)
  })
}
