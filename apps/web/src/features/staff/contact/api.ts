/*
 * Reads the contact messages page by page and the help vote tallies for a range of days, and
 * changes the status of one message. Reading and changing build the same descriptor from the
 * filter, so the check before a change looks at the list the user sees.
 */
import type { Snowflake } from '@kelva/contract/records'
import type { ContactStatus, StaffRangeDays } from '@kelva/contract/staff/choices'
import type { StaffPage } from '@kelva/contract/staff/governance'
import type { ContactMessage, HelpVoteTally } from '@kelva/contract/staff/inboxes'
import { useQuery, useQueryClient } from '@tanstack/react-query'
import { api, path } from '../../../core/server/api'
import { requireUnchanged } from '../inbox/requireUnchanged'
import { type PagedRead, staffQueryKeys, useStaffPages, useStaffWrite } from '../kit'

const REFRESH_MS = 60_000

export type ContactFilter = ContactStatus | 'ALL'

/**
 * 'ALL' exists only on this side: it becomes a null status in the query, while 'NEW' is passed on
 * as it is.
 */
const listOf = (filter: ContactFilter): PagedRead => ({
  queryKey: staffQueryKeys.contact(filter),
  path: '/staff/contact',
  query: { status: filter === 'ALL' ? null : filter },
  refetchInterval: REFRESH_MS,
})

export const useStaffContact = (filter: ContactFilter) => useStaffPages<StaffPage<ContactMessage>>(listOf(filter))

/** Changes the state of a message; it is shown after the lists have been read again. */
export function useContactStatus(filter: ContactFilter) {
  const cache = useQueryClient()
  const write = useStaffWrite()
  return async (id: Snowflake, status: ContactStatus, known: ContactStatus) => {
    // Awaited before the patch: if this check throws, nothing is sent.
    await requireUnchanged(cache, listOf(filter), { id, status: known })
    await write(() => api.patch(path`/staff/contact/${id}`, { status }), {
      done: null,
      refresh: [['staff', 'contact']],
    })
  }
}

export const useHelpVotes = (days: StaffRangeDays) =>
  useQuery({
    queryKey: staffQueryKeys.helpVotes(days),
    queryFn: ({ signal }) => api.get<{ items: HelpVoteTally[] }>('/staff/help-votes', { signal, query: { days } }),
  })
