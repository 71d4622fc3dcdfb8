/** The channels and roles of a community as its settings list them. */

import type { Channel, ChannelType, Role, Snowflake } from '@kelva/contract/records'
import { useMemo } from 'react'
import { type ChannelTree, selectChannelTree } from '../../core/realtime/channels'
import { rolesByPosition } from '../../core/realtime/permissions'
import { useGatewayStore } from '../../core/realtime/store'

/** Channels that can hold webhooks, rules and the community's own messages. */
export const WEBHOOK_CHANNEL_TYPES: readonly ChannelType[] = ['TEXT', 'ANNOUNCEMENT']
export const AFK_CHANNEL_TYPES: readonly ChannelType[] = ['VOICE']

export function useChannelTree(communityId: Snowflake): ChannelTree {
  return useGatewayStore((state) => selectChannelTree(state, communityId))
}

/** In the order of the sidebar; categories themselves are never among them. `types` must be the same list at every call. */
export function useChannelsOfTypes(communityId: Snowflake, types: readonly ChannelType[]): Channel[] {
  const { loose, categories } = useChannelTree(communityId)
  return useMemo(
    () => [...loose, ...categories.flatMap(({ channels }) => channels)].filter(({ type }) => types.includes(type)),
    [loose, categories, types],
  )
}

/** Highest first. */
export function useCommunityRolesByPosition(communityId: Snowflake): Role[] {
  const roles = useGatewayStore((state) => state.roles)
  const community = useGatewayStore((state) => state.communities[communityId])
  // biome-ignore lint/correctness/useExhaustiveDependencies: the list follows from these two.
  return useMemo(() => rolesByPosition(useGatewayStore.getState(), communityId), [roles, community, communityId])
}
