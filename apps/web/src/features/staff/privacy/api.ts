import type { Snowflake } from '@kelva/contract/records'
import type { PrivacyFilter, PrivacyRequestStatus } from '@kelva/contract/staff/choices'
import type { LegalHolds, PrivacyRequest, PrivacyRequestPage } from '@kelva/contract/staff/privacy'
import type { LegalHoldRequest, PrivacyRequestCreate, PrivacyRequestUpdate } from '@kelva/contract/staff/requests'
import { toCode } from '@kelva/shared/folding'
import { useQuery, useQueryClient } from '@tanstack/react-query'
import { useRef } from 'react'
import type { z } from 'zod'
import { api, path } from '../../../core/server/api'
import { requireUnchanged } from '../inbox/requireUnchanged'
import {
  addOnce,
  ChangedMeanwhileError,
  type PagedRead,
  readStaffPage,
  staffQueryKeys,
  useStaffI18n,
  useStaffPages,
  useStaffWrite,
} from '../kit'

/** The beginning of the keys of all their lists. */
export const ALL_REQUESTS = ['staff', 'privacy'] as const

const listOf = (filter: PrivacyFilter): PagedRead => ({
  queryKey: staffQueryKeys.privacy(filter),
  path: '/staff/privacy/requests',
  query: { filter },
})

export const usePrivacyRequests = (filter: PrivacyFilter) => useStaffPages<PrivacyRequestPage>(listOf(filter))

type NewRequest = z.input<typeof PrivacyRequestCreate>

export function addPrivacyRequest({ receivedAt, ...asked }: NewRequest) {
  return addOnce({
    place: '/staff/privacy/requests',
    // Addresses are stored in lower case.
    asked: { ...asked, requesterEmail: toCode(asked.requesterEmail) },
    list: async () => (await readStaffPage<PrivacyRequestPage>(listOf('all'), null)).items,
    add: () => api.post('/staff/privacy/requests', { ...asked, receivedAt }),
  })
}

const changePrivacyRequest = (id: Snowflake, change: z.input<typeof PrivacyRequestUpdate>) =>
  api.patch(path`/staff/privacy/requests/${id}`, change)

/** Changes the state of a request; it is shown after the lists have been read again. */
export function usePrivacyStatus(filter: PrivacyFilter) {
  const cache = useQueryClient()
  const write = useStaffWrite()
  return async (id: Snowflake, status: PrivacyRequestStatus, known: PrivacyRequestStatus) => {
    const list = listOf(filter)
    await requireUnchanged(cache, list, { id, status: known }, list.query)
    await write(() => changePrivacyRequest(id, { status }), { done: null, refresh: [ALL_REQUESTS] })
  }
}

/** The newest state of a request. It may have moved to another filter, and single requests cannot be read. */
async function readRequest(id: Snowflake): Promise<PrivacyRequest | undefined> {
  let page: string | null = null
  do {
    const { items, next }: PrivacyRequestPage = await readStaffPage(listOf('all'), page)
    const found = items.find((request) => request.id === id)
    if (found) return found
    page = next
  } while (page)
}

/**
 * Returns the function that saves the result of a request. If a colleague has written one meanwhile, it rejects with
 * that text; a second save then replaces it.
 */
export function useResolution({ id, resolution: shown }: PrivacyRequest) {
  const { t } = useStaffI18n()
  const write = useStaffWrite()
  const known = useRef(shown)

  async function save(resolution: string) {
    const theirs = (await readRequest(id))?.resolution ?? null
    if (theirs !== null && theirs !== known.current && theirs !== resolution) {
      known.current = theirs
      throw new ChangedMeanwhileError(t('privacy.resolvedMeanwhile', { text: theirs }))
    }
    await changePrivacyRequest(id, { resolution })
  }
  return (resolution: string) => write(() => save(resolution), { refresh: [ALL_REQUESTS] })
}

export const useLegalHolds = () =>
  useQuery({
    queryKey: staffQueryKeys.holds,
    queryFn: ({ signal }) => api.get<LegalHolds>('/staff/privacy/holds', { signal }),
  })

export const placeHold = (body: z.input<typeof LegalHoldRequest>) => api.post('/staff/privacy/holds', body)

export const releaseHold = (id: Snowflake, reason: string) =>
  api.post(path`/staff/privacy/holds/${id}/release`, { reason })
