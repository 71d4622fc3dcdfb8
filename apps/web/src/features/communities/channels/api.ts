import type { Channel, ChannelType, Snowflake } from '@kelva/contract/records'
import type { QueryClient } from '@tanstack/react-query'
import { type ChannelFollows, communityKeys, writeChannelFollow } from '../../../core/communities/communities'
import { createChannelOnce } from '../../../core/communities/newChannel'
import { api, path } from '../../../core/server/api'
import { unlessGone } from '../../../core/server/unlessGone'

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

interface PendingSwitches {
  latest: symbol
  /** The number of pending requests. */
  count: number
  /** The last state that the server is known to have. */
  confirmed: boolean
  hasLatestFailed: boolean
}

const pendingSwitches = new Map<Snowflake, PendingSwitches>()

/**
 * Hides a channel from the user's sidebar or shows it there, at once. If the last of several quick changes is refused,
 * the channel returns to the server's state; other channels stay as they are.
 */
export async function setChannelHidden(
  queryClient: QueryClient,
  communityId: Snowflake,
  channelId: Snowflake,
  hidden: boolean,
): Promise<void> {
  const follows = queryClient.getQueryData<ChannelFollows>(communityKeys.follows(communityId))
  const switches = pendingSwitches.get(channelId) ?? {
    latest: Symbol(),
    count: 0,
    confirmed: follows?.hiddenChannelIds.includes(channelId) ?? false,
    hasLatestFailed: false,
  }
  const mark = Symbol()
  Object.assign(switches, { latest: mark, count: switches.count + 1, hasLatestFailed: false })
  pendingSwitches.set(channelId, switches)
  writeChannelFollow(queryClient, communityId, channelId, hidden)
  try {
    await api.put(path`/communities/${communityId}/channel-follows/${channelId}`, { hidden })
    switches.confirmed = hidden
  } catch (error) {
    if (switches.latest === mark) switches.hasLatestFailed = true
    throw error
  } finally {
    switches.count -= 1
    if (switches.count === 0) {
      pendingSwitches.delete(channelId)
      if (switches.hasLatestFailed) writeChannelFollow(queryClient, communityId, channelId, switches.confirmed)
    }
  }
}
