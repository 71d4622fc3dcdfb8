/** The channels of a community in their order, and which to take when the user has named none. */

import type { Channel, ChannelType, Snowflake } from '@kelva/contract/records'
import { compareIdStrings, snowflakeDate } from '@kelva/contract/snowflake'
import { channelsOfCommunity } from '../realtime/channelIndex'
import { selectChannelTree } from '../realtime/channels'
import { selectHasChannelPermission } from '../realtime/permissions'
import { type GatewayState, useGatewayStore } from '../realtime/store'

const READING_TYPES: readonly ChannelType[] = ['TEXT', 'ANNOUNCEMENT', 'FORUM']
const GREETING_TYPES: readonly ChannelType[] = ['TEXT', 'ANNOUNCEMENT']

/** Channels being deleted from this page: the user needs no notice that they are gone. */
export const locallyDeletedChannels = new Set<Snowflake>()

/** The channels as the sidebar lists them, without the categories themselves. */
export function channelsInOrder(state: GatewayState, communityId: Snowflake): Channel[] {
  const { loose, categories } = selectChannelTree(state, communityId)
  return [...loose, ...categories.flatMap((entry) => entry.channels)]
}

/** The channel to open when the user's present one is gone. */
export function defaultChannel(communityId: Snowflake): Channel | null {
  const channels = channelsInOrder(useGatewayStore.getState(), communityId)
  return channels.find((channel) => READING_TYPES.includes(channel.type)) ?? channels[0] ?? null
}

/** The channel that an invitation to the community should lead to, among those the user may invite to. */
export function defaultInviteChannel(state: GatewayState, communityId: Snowflake): Snowflake | null {
  const canInvite = (channelId: Snowflake) => selectHasChannelPermission(state, channelId, 'CREATE_INVITE')
  const systemChannelId = state.communities[communityId]?.systemChannelId
  if (systemChannelId && state.channels[systemChannelId] && canInvite(systemChannelId)) return systemChannelId
  const channels = channelsInOrder(state, communityId)
  const chosen =
    channels.find((channel) => GREETING_TYPES.includes(channel.type) && canInvite(channel.id)) ??
    channels.find((channel) => canInvite(channel.id))
  return chosen?.id ?? null
}

/** The channel in which somebody wrote last, and when. */
export function latestCommunityActivity(
  state: GatewayState,
  communityId: Snowflake,
): { name: string; at: Date } | null {
  let latest: Channel | null = null
  for (const channel of channelsOfCommunity(state.channels, communityId)) {
    if (!channel.name || !channel.lastMessageId || !READING_TYPES.includes(channel.type)) continue
    if (!latest || compareIdStrings(channel.lastMessageId, latest.lastMessageId!) > 0) latest = channel
  }
  return latest && { name: latest.name, at: snowflakeDate(latest.lastMessageId!) }
}
