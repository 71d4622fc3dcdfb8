import type { Channel, ChannelType, Snowflake } from '@kelva/contract/records'
import type { QueryClient } from '@tanstack/react-query'
import { type ChannelFollows, communityKeys, writeChannelFollow } from '../../../core/communities/communities'
import { createChannelOnce } from '../../../core/communities/newChannel'
import { onEvents } from '../../../core/gateway/gateway'
import { api, path } from '../../../core/server/api'
import { unlessGone } from '../../../core/server/unlessGone'
import { createWriteBook } from '../../../core/server/writeBook'

export interface NewChannel {
  name: string
  type: ChannelType
  parentId: Snowflake | null
  private: boolean
  /** Who can see a private channel, at most 25 roles and 25 members. */
  roleIds: Snowflake[]
  userIds: Snowflake[]
}

export const createChannel = (communityId: Snowflake, channel: NewChannel): Promise<Channel> =>
  createChannelOnce(communityId, { ...channel, syncWithCategory: true })

export async function deleteChannel(channelId: Snowflake): Promise<void> {
  await unlessGone(api.delete(path`/channels/${channelId}`), 'UNKNOWN_CHANNEL')
}

// ── Channels hidden from the user's own list ────────────────────────────────────────────────────────────────────────

const switches = createWriteBook<boolean>()
onEvents({ CHANNEL_FOLLOW_UPDATE: ({ channelId, hidden }) => switches.hear(channelId, hidden) })

/** Hides a channel from the user's sidebar or shows it there, at once, and undoes that if the server refuses. */
export async function setChannelHidden(
  queryClient: QueryClient,
  communityId: Snowflake,
  channelId: Snowflake,
  hidden: boolean,
): Promise<void> {
  const write = (value: boolean) => writeChannelFollow(queryClient, communityId, channelId, value)
  const follows = queryClient.getQueryData<ChannelFollows>(communityKeys.follows(communityId))
  const from = follows?.hiddenChannelIds.includes(channelId) ?? false
  write(hidden)
  await switches.write(
    channelId,
    { from, to: hidden },
    () => api.put(path`/communities/${communityId}/channel-follows/${channelId}`, { hidden }),
    (_, known) => {
      write(known)
      // The request may have succeeded, and both its answer and its event were lost.
      void queryClient.invalidateQueries({ queryKey: communityKeys.follows(communityId) })
    },
  )
}
