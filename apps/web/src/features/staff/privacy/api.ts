import { useQuery } from '@tanstack/react-query'
import type { z } from 'zod'
import type { PrivacyFilter } from '../../../core/domain/staff/choices'
import type { LegalHolds, PrivacyRequestPage } from '../../../core/domain/staff/privacy'
import type { LegalHoldRequest, PrivacyRequestCreate, PrivacyRequestUpdate } from '../../../core/domain/staff/requests'
import type { Snowflake } from '../../../core/records'
import { api, path } from '../../../core/server/api'
import { staffQueryKeys, useStaffPages } from '../kit'

export const usePrivacyRequests = (filter: PrivacyFilter) =>
  useStaffPages<PrivacyRequestPage>({
    queryKey: staffQueryKeys.privacy(filter),
    path: '/staff/privacy/requests',
    query: { filter },
  })

export const addPrivacyRequest = (body: z.input<typeof PrivacyRequestCreate>) =>
  api.post('/staff/privacy/requests', body)

export const changePrivacyRequest = (id: Snowflake, change: z.input<typeof PrivacyRequestUpdate>) =>
  api.patch(path`/staff/privacy/requests/${id}`, change)

export const useLegalHolds = () =>
  useQuery({
    queryKey: staffQueryKeys.holds,
    queryFn: ({ signal }) => api.get<LegalHolds>('/staff/privacy/holds', { signal }),
  })

export const placeHold = (body: z.input<typeof LegalHoldRequest>) => api.post('/staff/privacy/holds', body)

export const releaseHold = (id: Snowflake, reason: string) =>
  api.post(path`/staff/privacy/holds/${id}/release`, { reason })
