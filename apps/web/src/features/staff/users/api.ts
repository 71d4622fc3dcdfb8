import type { Snowflake } from '@kelva/contract/records'
import type { StaffUserDetail, StaffUserRow } from '@kelva/contract/staff/accounts'
import type { GrantableBadge, SuspendDuration, UserFilter } from '@kelva/contract/staff/choices'
import type { MaybeHeld, StaffPage } from '@kelva/contract/staff/governance'
import { queryOptions, useQuery } from '@tanstack/react-query'
import { api, path } from '../../../core/server/api'
import { staffQueryKeys, useStaffPages } from '../kit'

export const useStaffUsers = ({ q, filter }: { q: string; filter: UserFilter }) =>
  useStaffPages<StaffPage<StaffUserRow>>({
    queryKey: staffQueryKeys.users({ q, filter }),
    path: '/staff/users',
    query: { q: q || null, filter },
  })

export const staffUserQuery = (id: Snowflake) =>
  queryOptions({
    queryKey: staffQueryKeys.user(id),
    queryFn: ({ signal }) => api.get<StaffUserDetail>(path`/staff/users/${id}`, { signal }),
  })

/** Read whenever the page opens: it leads to other pages for changes that it has to show on the way back. */
export const useStaffUser = (id: Snowflake) => useQuery({ ...staffUserQuery(id), refetchOnMount: 'always' })

/** The caches that a change of an account affects, besides those that every change affects. */
export const touchedByUser = (id: Snowflake) => [staffQueryKeys.user(id), ['staff', 'users']]

/** The full address, only for display: it must not be cached. */
export const revealEmail = (id: Snowflake, reason: string) =>
  api.post<{ email: string }>(path`/staff/users/${id}/email`, { reason })

export const revokeSessions = (id: Snowflake, reason: string) =>
  api.post<{ revoked: number }>(path`/staff/users/${id}/sessions/revoke`, { reason })

export const suspendUser = (id: Snowflake, duration: SuspendDuration, reason: string) =>
  api.post<MaybeHeld>(path`/staff/users/${id}/suspend`, { duration, reason })

export const unsuspendUser = (id: Snowflake, reason: string) => api.post(path`/staff/users/${id}/unsuspend`, { reason })

export const correctBirthDate = (id: Snowflake, dateOfBirth: { year: number; month: number }, reason: string) =>
  api.post(path`/staff/users/${id}/birth-date`, { dateOfBirth, reason })

export const setBadges = (id: Snowflake, badges: readonly GrantableBadge[], reason: string) =>
  api.put(path`/staff/users/${id}/badges`, { badges, reason })
