import type { Snowflake } from '@kelva/contract/records'
import type { PrivacyFilter, PrivacyRequestStatus } from '@kelva/contract/staff/choices'
import type { LegalHolds, PrivacyRequestPage } from '@kelva/contract/staff/privacy'
import type { LegalHoldRequest, PrivacyRequestCreate, PrivacyRequestUpdate } from '@kelva/contract/staff/requests'
import { useQuery, useQueryClient } from '@tanstack/react-query'
import type { z } from 'zod'
import { api, path } from '../../../core/server/api'
import { requireUnchanged } from '../inbox/requireUnchanged'
import { type PagedRead, staffQueryKeys, useStaffPages, useStaffWrite } from '../kit'

/** Begins the keys of all their lists. */
export const ALL_REQUESTS = ['staff', 'privacy'] as const

const listOf = (filter: PrivacyFilter): PagedRead => ({
  queryKey: staffQueryKeys.privacy(filter),
  path: '/staff/privacy/requests',
  query: { filter },
})

export const usePrivacyRequests = (filter: PrivacyFilter) => useStaffPages<PrivacyRequestPage>(listOf(filter))

export const addPrivacyRequest = (body: z.input<typeof PrivacyRequestCreate>) =>
  api.post('/staff/privacy/requests', body)

export const changePrivacyRequest = (id: Snowflake, change: z.input<typeof PrivacyRequestUpdate>) =>
  api.patch(path`/staff/privacy/requests/${id}`, change)

/** Changes how far a request has got, which is shown once the lists have been read again. */
export function usePrivacyStatus(filter: PrivacyFilter) {
  const cache = useQueryClient()
  const write = useStaffWrite()
  return async (id: Snowflake, status: PrivacyRequestStatus, known: PrivacyRequestStatus) => {
    const list = listOf(filter)
    await requireUnchanged(cache, list, { id, status: known }, list.query)
    await write(() => changePrivacyRequest(id, { status }), { done: null, refresh: [ALL_REQUESTS] })
  }
}

export const useLegalHolds = () =>
  useQuery({
    queryKey: staffQueryKeys.holds,
    queryFn: ({ signal }) => api.get<LegalHolds>('/staff/privacy/holds', { signal }),
  })

export const placeHold = (body: z.input<typeof LegalHoldRequest>) => api.post('/staff/privacy/holds', body)

export const releaseHold = (id: Snowflake, reason: string) =>
  api.post(path`/staff/privacy/holds/${id}/release`, { reason })
