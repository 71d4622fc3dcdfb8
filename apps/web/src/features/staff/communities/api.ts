/*
 * Holds the staff's reads and writes of communities. The list is read page by page and a single
 * community by its id, while each write carries a reason. The writes leave the cache alone, so
 * their caller has to refresh the keys from touchedByCommunity.
 */
import type { Snowflake } from '@kelva/contract/records'
import type { CommunityChange, StaffCommunityDetail, StaffCommunityRow } from '@kelva/contract/staff/accounts'
import type { CommunityFilter, CommunitySort } from '@kelva/contract/staff/choices'
import type { MaybeHeld, StaffPage } from '@kelva/contract/staff/governance'
import { useQuery } from '@tanstack/react-query'
import { api, path } from '../../../core/server/api'
import { staffQueryKeys, useStaffPages } from '../kit'

interface CommunityFilters {
  q: string
  filter: CommunityFilter
  sort: CommunitySort
}

/**
 * The key holds all three choices, so each combination has its own pages. A blank search is sent
 * as null.
 */
export const useStaffCommunities = ({ q, filter, sort }: CommunityFilters) =>
  useStaffPages<StaffPage<StaffCommunityRow>>({
    queryKey: staffQueryKeys.communities({ q, filter, sort }),
    path: '/staff/communities',
    query: { q: q || null, filter, sort },
    cursor: 'cursor',
  })

/**
 * Plain options and not a hook, so the same key and request can also serve outside a component.
 */
export const communityQuery = (id: Snowflake) => ({
  queryKey: staffQueryKeys.community(id),
  queryFn: ({ signal }: { signal?: AbortSignal }) =>
    api.get<StaffCommunityDetail>(path`/staff/communities/${id}`, { signal }),
})

/** Read whenever the page opens, since other pages change communities too. */
export const useStaffCommunity = (id: Snowflake) => useQuery({ ...communityQuery(id), refetchOnMount: 'always' })

/** The caches that a change of a community affects, besides those that every change affects. */
export const touchedByCommunity = (id: Snowflake) => [staffQueryKeys.community(id), ['staff', 'communities']]

/**
 * The reason is spread in last, so it would win over a field of the same name in the change.
 */
export const changeCommunity = (id: Snowflake, change: CommunityChange, reason: string) =>
  api.patch(path`/staff/communities/${id}`, { ...change, reason })

export const suspendCommunity = (id: Snowflake, reason: string) =>
  api.post<MaybeHeld>(path`/staff/communities/${id}/suspend`, { reason })

export const unsuspendCommunity = (id: Snowflake, reason: string) =>
  api.post(path`/staff/communities/${id}/unsuspend`, { reason })
