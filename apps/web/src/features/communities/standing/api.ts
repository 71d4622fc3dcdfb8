/** The user's own relation to one community: the accepted rules, and who may contact them from there. */

import type { Snowflake } from '@kelva/contract/records'
import { useQuery } from '@tanstack/react-query'
import { communityKeys } from '../../../core/communities/communities'
import { api, path } from '../../../core/server/api'

const previewKey = (communityId: Snowflake) => [...communityKeys.community(communityId), 'preview'] as const

export function useCommunityRules(communityId: Snowflake) {
  return useQuery({
    queryKey: previewKey(communityId),
    queryFn: ({ signal }) => api.get<{ rules?: string | null }>(path`/communities/${communityId}/preview`, { signal }),
  })
}

export async function acceptRules(communityId: Snowflake): Promise<void> {
  await api.post(path`/communities/${communityId}/rules/accept`)
}

/** What the user chose for this community; null follows the default. */
interface PrivacyChoices {
  allowDms: boolean | null
  allowFriendRequests: boolean | null
}

export interface CommunityPrivacy extends PrivacyChoices {
  /** From the user's general settings. */
  defaults: { allowDms: boolean; allowFriendRequests: boolean }
  /** Always off: the general settings forbid it. */
  locked: { dms: boolean; friendRequests: boolean }
}

export const communityPrivacyKey = (communityId: Snowflake) =>
  [...communityKeys.community(communityId), 'privacy'] as const

export function useCommunityPrivacy(communityId: Snowflake) {
  return useQuery({
    queryKey: communityPrivacyKey(communityId),
    queryFn: ({ signal }) => api.get<CommunityPrivacy>(path`/users/@me/community-privacy/${communityId}`, { signal }),
  })
}

export function saveCommunityPrivacy(communityId: Snowflake, choices: Partial<PrivacyChoices>) {
  return api.put<CommunityPrivacy>(path`/users/@me/community-privacy/${communityId}`, choices)
}
