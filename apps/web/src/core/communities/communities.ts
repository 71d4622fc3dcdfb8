/** The shared reads of community data that is not part of the realtime state. */

import type {
  AuditLogPage,
  CommunityBan,
  CommunityDetail,
  CommunityHome,
  CommunityMember,
  CommunitySummary,
  CommunityTemplate,
  Invite,
  InvitePreview,
  MemberPage,
  RoleListEntry,
} from '@kelva/contract/communities'
import type { Member, Snowflake } from '@kelva/contract/records'
import type { CommunityView } from '@kelva/ui/views'
import { type QueryClient, useInfiniteQuery, useQuery } from '@tanstack/react-query'
import { api, path } from '../server/api'
import { updateCachedData } from '../server/cachedData'

const FOLLOWS_FRESH_MS = 300_000
const MY_COMMUNITIES_INTERVAL_MS = 60_000
const MEMBER_PAGE_SIZE = 100
const BAN_PAGE_SIZE = 100
const AUDIT_PAGE_SIZE = 50

export interface AuditFilters {
  actorId?: Snowflake
  action?: string
  targetId?: Snowflake
}

/** Query keys. Invalidating one also invalidates every longer key that begins with it. */
export const communityKeys = {
  all: ['community'] as const,
  community: (id: Snowflake) => ['community', id] as const,
  detail: (id: Snowflake) => ['community', id, 'detail'] as const,
  home: (id: Snowflake) => ['community', id, 'home'] as const,
  roles: (id: Snowflake) => ['community', id, 'roles'] as const,
  members: (id: Snowflake, query = '', roleId = '') => ['community', id, 'members', query, roleId] as const,
  membersAll: (id: Snowflake) => ['community', id, 'members'] as const,
  membersAmong: (id: Snowflake, userIds: readonly Snowflake[]) =>
    ['community', id, 'members', { among: userIds.join(',') }] as const,
  member: (id: Snowflake, userId: Snowflake) => ['community', id, 'member', userId] as const,
  bans: (id: Snowflake) => ['community', id, 'bans'] as const,
  invites: (id: Snowflake) => ['community', id, 'invites'] as const,
  audit: (id: Snowflake, { actorId = '', action = '', targetId = '' }: AuditFilters = {}) =>
    ['community', id, 'audit', actorId, action, targetId] as const,
  auditAll: (id: Snowflake) => ['community', id, 'audit'] as const,
  follows: (id: Snowflake) => ['community', id, 'follows'] as const,
  channel: (id: Snowflake) => ['channel', id] as const,
  templates: ['community-templates'] as const,
  mine: ['communities', 'mine'] as const,
  invite: (code: string) => ['invite', code] as const,
}

/** The cursor of the following page; the server ends a list with null or with nothing. */
const nextOf = (page: { next?: string | null }) => page.next || undefined

export function useCommunityHome(id: Snowflake) {
  return useQuery({
    queryKey: communityKeys.home(id),
    queryFn: ({ signal }) => api.get<CommunityHome>(path`/communities/${id}/home`, { signal }),
  })
}

export function useCommunityDetail(id: Snowflake, enabled = true) {
  return useQuery({
    queryKey: communityKeys.detail(id),
    queryFn: ({ signal }) => api.get<CommunityDetail>(path`/communities/${id}`, { signal }),
    enabled,
  })
}

export function useCommunityTemplates(enabled = true) {
  return useQuery({
    queryKey: communityKeys.templates,
    queryFn: ({ signal }) => api.get<CommunityTemplate[]>('/community-templates', { signal }),
    staleTime: Number.POSITIVE_INFINITY,
    enabled,
  })
}

export function useCommunityRoles(id: Snowflake, enabled = true) {
  return useQuery({
    queryKey: communityKeys.roles(id),
    queryFn: ({ signal }) => api.get<RoleListEntry[]>(path`/communities/${id}/roles`, { signal }),
    enabled,
  })
}

export function useCommunityBans(id: Snowflake, enabled = true) {
  return useInfiniteQuery({
    queryKey: communityKeys.bans(id),
    queryFn: ({ signal, pageParam: after }) =>
      api.get<{ bans: CommunityBan[]; next?: string | null }>(path`/communities/${id}/bans`, {
        signal,
        query: { after, limit: BAN_PAGE_SIZE },
      }),
    initialPageParam: undefined as string | undefined,
    getNextPageParam: nextOf,
    enabled,
  })
}

export function useCommunityInvites(id: Snowflake, enabled = true) {
  return useQuery({
    queryKey: communityKeys.invites(id),
    queryFn: ({ signal }) => api.get<Invite[]>(path`/communities/${id}/invites`, { signal }),
    enabled,
  })
}

/** The channels that the user took off their own sidebar. */
export interface ChannelFollows {
  hiddenChannelIds: Snowflake[]
}

export function useChannelFollows(id: Snowflake, enabled = true) {
  return useQuery({
    queryKey: communityKeys.follows(id),
    queryFn: ({ signal }) => api.get<ChannelFollows>(path`/communities/${id}/channel-follows`, { signal }),
    staleTime: FOLLOWS_FRESH_MS,
    enabled,
  })
}

/** Takes a channel off the user's cached list or puts it back there. */
export function writeChannelFollow(
  queryClient: QueryClient,
  communityId: Snowflake,
  channelId: Snowflake,
  hidden: boolean,
): void {
  const queryKey = communityKeys.follows(communityId)
  // A list that begins with this one channel lacks the others: it counts as old, so that its first reader asks.
  if (!queryClient.getQueryData(queryKey)) {
    queryClient.setQueryData<ChannelFollows>(queryKey, { hiddenChannelIds: [] }, { updatedAt: 0 })
  }
  updateCachedData<ChannelFollows>(queryClient, { queryKey }, (follows) => {
    if (follows.hiddenChannelIds.includes(channelId) === hidden) return follows
    const others = follows.hiddenChannelIds.filter((id) => id !== channelId)
    return { ...follows, hiddenChannelIds: hidden ? [...others, channelId] : others }
  })
}

/** An unknown code shows its error at once, without further tries. */
export function useInvite(code: string, enabled = true) {
  return useQuery({
    queryKey: communityKeys.invite(code),
    queryFn: ({ signal }) => api.get<InvitePreview>(path`/invites/${code}`, { signal }),
    retry: false,
    enabled,
  })
}

/** Lists leave out what is not set, and the community that they belong to. */
const wholeMember = (communityId: Snowflake, member: CommunityMember): Member => ({
  timeoutUntil: null,
  pending: false,
  ...member,
  communityId,
})

export function useCommunityMembers(id: Snowflake, query = '', roleId = '', enabled = true) {
  return useInfiniteQuery({
    queryKey: communityKeys.members(id, query, roleId),
    queryFn: async ({ signal, pageParam: after }) => {
      const { members, next } = await api.get<MemberPage>(path`/communities/${id}/members`, {
        signal,
        query: { query: query || undefined, roleId: roleId || undefined, after, limit: MEMBER_PAGE_SIZE },
      })
      return { members: members.map((member) => wholeMember(id, member)), next }
    },
    initialPageParam: undefined as string | undefined,
    getNextPageParam: nextOf,
    enabled,
  })
}

async function fetchMemberIdsAmong(
  id: Snowflake,
  userIds: readonly Snowflake[],
  signal: AbortSignal,
): Promise<Snowflake[]> {
  const found: Snowflake[] = []
  for (let start = 0; start < userIds.length; start += MEMBER_PAGE_SIZE) {
    const batch = userIds.slice(start, start + MEMBER_PAGE_SIZE)
    const { members } = await api.get<MemberPage>(path`/communities/${id}/members`, {
      signal,
      query: { userIds: batch.join(','), limit: MEMBER_PAGE_SIZE },
    })
    found.push(...members.map((member) => member.user.id))
  }
  return found
}

/** Which of the given users are members. */
export function useMemberIdsAmong(id: Snowflake, userIds: readonly Snowflake[], enabled = true) {
  return useQuery({
    queryKey: communityKeys.membersAmong(id, userIds),
    queryFn: ({ signal }) => fetchMemberIdsAmong(id, userIds, signal),
    enabled: enabled && userIds.length > 0,
  })
}

export function useCommunityMember(id: Snowflake, userId: Snowflake, enabled = true) {
  return useQuery({
    queryKey: communityKeys.member(id, userId),
    queryFn: ({ signal }) => api.get<Member>(path`/communities/${id}/members/${userId}`, { signal }),
    enabled,
  })
}

export function useAuditLog(id: Snowflake, filters: AuditFilters = {}, enabled = true) {
  const { actorId, action, targetId } = filters
  return useInfiniteQuery({
    queryKey: communityKeys.audit(id, filters),
    queryFn: ({ signal, pageParam: before }) =>
      api.get<AuditLogPage>(path`/communities/${id}/audit-log`, {
        signal,
        query: { actorId, action, targetId, before, limit: AUDIT_PAGE_SIZE },
      }),
    initialPageParam: undefined as string | undefined,
    getNextPageParam: nextOf,
    enabled,
  })
}

export function useMyCommunities(enabled = true) {
  return useQuery({
    queryKey: communityKeys.mine,
    queryFn: ({ signal }) => api.get<CommunitySummary[]>('/users/@me/communities', { signal }),
    refetchInterval: MY_COMMUNITIES_INTERVAL_MS,
    enabled,
  })
}

/** Refreshes everything that is cached of one community. */
export function invalidateCommunity(queryClient: QueryClient, id: Snowflake): Promise<void> {
  return queryClient.invalidateQueries({ queryKey: communityKeys.community(id) })
}

/** The fields that cards and icons use of a community from the REST interface. */
export function summaryToCommunityView(
  summary: Omit<CommunitySummary, 'verified'> & { verified?: boolean },
): CommunityView {
  const { id, name, verified = false, iconUrl, iconArt, bannerUrl, bannerArt, memberCount, onlineCount } = summary
  const hasBanner = bannerUrl !== undefined || bannerArt !== undefined
  return {
    id,
    name,
    verified,
    icon: { src: iconUrl, art: iconArt },
    banner: hasBanner ? { src: bannerUrl ?? null, art: bannerArt ?? null } : null,
    memberCount: memberCount ?? null,
    onlineCount: onlineCount ?? null,
  }
}
