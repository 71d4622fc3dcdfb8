/** Communities as the staff see them, the suspended ones among them. */
import { isOpenReport } from '@kelva/contract/moderation'
import type { Snowflake } from '@kelva/contract/records'
import type { StaffCommunityBrief, StaffCommunityDetail, StaffCommunityRow } from '@kelva/contract/staff/accounts'
import type { Platform } from '../platform'
import type { Account, CommunityState, World } from '../state'
import { communityBrief, countsOf } from '../views'

/**
 * Brings live and suspended communities together and shapes them for the staff. A suspended
 * community is moved to a map of its own, wrapped with the reason, so the lookups here search both
 * places. The views build on each other: the detail extends the row, and the row extends the
 * brief.
 */
const RECENT_ENTRIES = 20

/**
 * Live communities come first, then the suspended ones, unwrapped from their entries.
 */
export const everyCommunity = (world: World): CommunityState[] => [
  ...world.communities.values(),
  ...[...world.staff.suspendedCommunities.values()].map(({ community }) => community),
]

/**
 * Finds a community by its id whether or not it is suspended. Code that must see live ones only
 * should read world.communities directly.
 */
export const anyCommunity = (world: World, id: Snowflake): CommunityState | undefined =>
  world.communities.get(id) ?? world.staff.suspendedCommunities.get(id)?.community

export const communityBriefOf = (platform: Platform, community: CommunityState): StaffCommunityBrief => ({
  ...communityBrief(community),
  memberCount: countsOf(platform.world, community, platform.isOnline).memberCount,
})

/**
 * Suspension is read from the map of suspended communities and is not a property of the community
 * itself.
 */
export function communityRow(platform: Platform, community: CommunityState): StaffCommunityRow {
  const { slug, verified, discoverable, discoveryBlocked, ownerId, createdAt } = community
  return {
    ...communityBriefOf(platform, community),
    slug,
    verified,
    discoverable,
    discoveryBlocked,
    suspended: platform.world.staff.suspendedCommunities.has(community.id),
    owner: platform.staff.person(ownerId),
    createdAt,
  }
}

export function communityDetail(platform: Platform, community: CommunityState, viewer: Account): StaffCommunityDetail {
  const { world, staff } = platform
  const { id, description, category, preferredLocale } = community
  const reports = [...world.reports.values()]
  // Reports about the community as a whole carry no communityId. Those with one are counted
  // separately, as the community's own open reports.
  const about = reports.filter(({ communityId, targetType, targetId }) => {
    return communityId === null && targetType === 'COMMUNITY' && targetId === id
  })
  // The audit is stored oldest first. Of 25 entries, the last 20 are taken and turned round, so 25
  // comes first and 6 last. Both steps copy, so the stored audit keeps its order.
  return {
    ...communityRow(platform, community),
    description,
    suspendedReason: world.staff.suspendedCommunities.get(id)?.reason ?? null,
    pendingApproval: staff.pendingFor('COMMUNITY', id, viewer),
    channels: world.channelsOf(id).length,
    roles: community.roles.size,
    category,
    preferredLocale,
    reports: {
      platformTotal: about.length,
      platformOpen: about.filter(isOpenReport).length,
      communityOpen: reports.filter((report) => report.communityId === id && isOpenReport(report)).length,
    },
    recentAudit: community.audit
      .slice(-RECENT_ENTRIES)
      .toReversed()
      .map(({ id: entryId, actorId, action, createdAt }) => ({
        id: entryId,
        actor: staff.person(actorId ?? null),
        action,
        createdAt,
      })),
  }
}
