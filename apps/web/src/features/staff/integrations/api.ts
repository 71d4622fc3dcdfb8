/*
 * Holds the requests for integrations and the cache key that ties them together.
 */
import type { MaybeHeld } from '@kelva/contract/staff/governance'
import type { IntegrationChange, IntegrationProvider, StaffIntegrations } from '@kelva/contract/staff/integrations'
import { useQuery } from '@tanstack/react-query'
import { api, path } from '../../../core/server/api'

/**
 * Reads are cached under this key, and the dialogs refresh it after a write, so both must use the
 * same one.
 */
export const staffIntegrationKeys = { all: ['staff', 'integrations'] as const }

export const useIntegrations = () =>
  useQuery({
    queryKey: staffIntegrationKeys.all,
    queryFn: ({ signal }) => api.get<StaffIntegrations>('/staff/integrations', { signal }),
  })

/**
 * The field name becomes the key: "merchantKey" and "abc" are sent as `{ merchantKey: 'abc' }`
 * under `values`.
 */
export const setCredential = (provider: IntegrationProvider, field: string, value: string, reason: string) =>
  api.put(path`/staff/integrations/${provider}/credentials`, { values: { [field]: value }, reason })

/**
 * The changed switch and the reason travel side by side, as in `{ active: true, reason }`. The
 * result type allows for a change that is held instead of applied.
 */
export const changeIntegration = (provider: IntegrationProvider, change: IntegrationChange, reason: string) =>
  api.post<MaybeHeld>(path`/staff/integrations/${provider}`, { ...change, reason })
