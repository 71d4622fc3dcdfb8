import type { ChannelType, Snowflake } from '@kelva/contract/records'
import { channelsOfCommunity } from '../../../core/realtime/channelIndex'
import { selectHasChannelPermission } from '../../../core/realtime/permissions'
import type { GatewayState } from '../../../core/realtime/store'

/** Channels that can receive published messages. */
const FOLLOW_TARGET_TYPES: readonly ChannelType[] = ['TEXT', 'ANNOUNCEMENT']

export interface FollowTarget {
  id: Snowflake
  name: string
  communityId: Snowflake
  communityName: string
  /** Everybody meets there, newcomers too. */
  isMain: boolean
}

/** Channels in which the user may receive the announcements of a channel, in the order of their communities. */
export function followTargets(state: GatewayState, sourceId: Snowflake): FollowTarget[] {
  return state.communityOrder.flatMap((communityId) => {
    const community = state.communities[communityId]
    if (!community) return []
    return channelsOfCommunity(state.channels, communityId)
      .filter(
        ({ id, type }) =>
          id !== sourceId &&
          FOLLOW_TARGET_TYPES.includes(type) &&
          selectHasChannelPermission(state, id, 'VIEW_CHANNEL') &&
          selectHasChannelPermission(state, id, 'MANAGE_WEBHOOKS'),
      )
      .sort((a, b) => a.position - b.position)
      .map(({ id, name }) => ({
        id,
        name: name ?? '',
        communityId,
        communityName: community.name,
        isMain: id === community.systemChannelId,
      }))
  })
}
