import { useQuery } from '@tanstack/react-query'
import type { ContactStatus, StaffRangeDays } from '../../../core/domain/staff/choices'
import type { StaffPage } from '../../../core/domain/staff/governance'
import type { ContactMessage, HelpVoteTally } from '../../../core/domain/staff/inboxes'
import type { Snowflake } from '../../../core/records'
import { api, path } from '../../../core/server/api'
import { staffQueryKeys, useStaffPages } from '../kit'

const REFRESH_MS = 60_000

export type ContactFilter = ContactStatus | 'ALL'

export const useStaffContact = (status: ContactFilter) =>
  useStaffPages<StaffPage<ContactMessage>>({
    queryKey: staffQueryKeys.contact(status),
    path: '/staff/contact',
    query: { status: status === 'ALL' ? null : status },
    refetchInterval: REFRESH_MS,
  })

export const setContactStatus = (id: Snowflake, status: ContactStatus) =>
  api.patch(path`/staff/contact/${id}`, { status })

export const useHelpVotes = (days: StaffRangeDays) =>
  useQuery({
    queryKey: staffQueryKeys.helpVotes(days),
    queryFn: ({ signal }) => api.get<{ items: HelpVoteTally[] }>('/staff/help-votes', { signal, query: { days } }),
  })
