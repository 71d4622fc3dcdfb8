import type { CreateChannelRequest } from '@kelva/contract/communityRequests'
import type { Channel, ChannelType, Snowflake } from '@kelva/contract/records'
import type { z } from 'zod'
import { channelsOfCommunity } from '../realtime/channelIndex'
import { useGatewayStore } from '../realtime/store'
import { api, path } from '../server/api'
import { attemptsAt, madeSince } from '../server/attempts'

/**
 * Creates a channel or a category; `finish` does what belongs to it before it is ready. It is in the store when the promise
 * resolves, whichever way it came first. After a lost answer, the same once more goes on with the channel that is there.
 */
export function createChannelOnce(
  communityId: Snowflake,
  body: Omit<z.input<typeof CreateChannelRequest>, 'type'> & { type: ChannelType },
  finish: (channel: Channel) => Promise<unknown> = async () => {},
): Promise<Channel> {
  const channels = () => [...channelsOfCommunity(useGatewayStore.getState().channels, communityId)]
  const findMade = madeSince(
    channels(),
    async () => channels(),
    ({ name, type }) => name === body.name && type === body.type,
  )
  const finished = async (channel: Channel) => {
    await finish(channel)
    return channel
  }
  return attemptsAt(`channels ${communityId}`)(
    body,
    async () => {
      const created = await api.post<Channel>(path`/communities/${communityId}/channels`, body)
      if (!useGatewayStore.getState().channels[created.id]) useGatewayStore.getState().apply('CHANNEL_CREATE', created)
      return finished(created)
    },
    async () => {
      const made = await findMade()
      return made && finished(made)
    },
  )
}
