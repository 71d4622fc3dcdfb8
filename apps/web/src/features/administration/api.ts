import { useQuery } from '@tanstack/react-query'
import { communityKeys } from '../../core/communities/communities'
import type { Snowflake } from '../../core/records'
import { api, path } from '../../core/server/api'
import type { CommunityEmojis, Webhook } from './records'

/** Query keys. All begin with the community's own, and invalidating its webhooks reaches those of single channels. */
export const settingsKeys = {
  emojis: (communityId: Snowflake) => [...communityKeys.community(communityId), 'emojis'] as const,
  webhooks: (communityId: Snowflake) => [...communityKeys.community(communityId), 'webhooks'] as const,
  channelWebhooks: (communityId: Snowflake, channelId: Snowflake) =>
    [...settingsKeys.webhooks(communityId), 'channel', channelId] as const,
}

export function useCommunityEmojis(communityId: Snowflake, enabled = true) {
  return useQuery({
    queryKey: settingsKeys.emojis(communityId),
    queryFn: ({ signal }) => api.get<CommunityEmojis>(path`/communities/${communityId}/emojis`, { signal }),
    enabled,
  })
}

export function useCommunityWebhooks(communityId: Snowflake, enabled = true) {
  return useQuery({
    queryKey: settingsKeys.webhooks(communityId),
    queryFn: ({ signal }) => api.get<Webhook[]>(path`/communities/${communityId}/webhooks`, { signal }),
    enabled,
  })
}

export function useChannelWebhooks(communityId: Snowflake, channelId: Snowflake, enabled = true) {
  return useQuery({
    queryKey: settingsKeys.channelWebhooks(communityId, channelId),
    queryFn: ({ signal }) => api.get<Webhook[]>(path`/channels/${channelId}/webhooks`, { signal }),
    enabled,
  })
}
