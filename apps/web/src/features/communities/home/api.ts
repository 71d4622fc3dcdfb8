import type { CommunityHome, HomeLayout } from '@kelva/contract/communities'
import type { CommunityUpdate, Snowflake } from '@kelva/contract/records'
import type { QueryClient } from '@tanstack/react-query'
import { communityKeys } from '../../../core/communities/communities'
import { takeIn } from '../../../core/gateway/takeIn'
import { useGatewayStore } from '../../../core/realtime/store'
import { api, path } from '../../../core/server/api'
import { updateCachedData } from '../../../core/server/cachedData'
import { readIfLost } from '../../../core/server/readIfLost'
import { homeLayoutBody } from './homeLayout'

/** Saves the layout of a home page; when the promise resolves, the cached page has it. */
export async function saveHomeLayout(
  queryClient: QueryClient,
  communityId: Snowflake,
  layout: HomeLayout,
): Promise<void> {
  const body = homeLayoutBody(layout)
  const queryKey = communityKeys.home(communityId)
  const change = takeIn(
    communityId,
    () => api.put<CommunityUpdate>(path`/communities/${communityId}/home`, body),
    (community) => useGatewayStore.getState().apply('COMMUNITY_UPDATE', community),
  )
  await readIfLost(change, () => queryClient.invalidateQueries({ queryKey }))

  const { welcomeText, ...saved } = body
  // The page must not return to the old layout, even when it cannot be loaded again now.
  updateCachedData<CommunityHome>(queryClient, { queryKey }, (home) => ({ ...home, layout: saved, welcomeText }))
  await queryClient.invalidateQueries({ queryKey })
}

export async function postMessage(channelId: Snowflake, content: string, nonce: string): Promise<void> {
  await api.post(path`/channels/${channelId}/messages`, { content, nonce })
}
