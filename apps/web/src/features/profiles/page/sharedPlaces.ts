import type { MutualCommunity, UserProfile } from '@kelva/contract/profiles'
import type { IsoTime, Snowflake } from '@kelva/contract/records'
import type { GatewayState } from '../../../core/realtime/store'
import { inOrder } from '../inOrder'

export interface ShownMembership {
  community: MutualCommunity
  joinedAt: IsoTime
}

/**
 * The date of the membership that the page shows: in the community it was opened from, else in the first one that the
 * person shares with the reader.
 */
export function shownMembership(
  profile: Pick<UserProfile, 'user' | 'member' | 'mutualCommunities' | 'mutualMemberships'>,
  openedFrom: Snowflake | null,
  state: Pick<GatewayState, 'me' | 'communityOrder' | 'communities'>,
): ShownMembership | null {
  const isSelf = profile.user.id === state.me?.id
  const [first] = inOrder(profile.mutualCommunities, state.communityOrder)
  const contextId = openedFrom ?? first?.id ?? (isSelf ? state.communityOrder[0] : undefined)
  const membershipIn = (id: Snowflake | undefined) =>
    isSelf
      ? state.communities[id ?? '']?.member
      : profile.mutualMemberships?.find(({ communityId }) => communityId === id)
  const membership = profile.member ?? membershipIn(contextId) ?? (isSelf ? undefined : membershipIn(first?.id))
  if (!membership?.joinedAt) return null
  const { communityId, joinedAt } = membership
  const community = state.communities[communityId] ?? profile.mutualCommunities.find(({ id }) => id === communityId)
  return community ? { community, joinedAt } : null
}
