import type { AuditEntry, AuditVerifyResult, StaffPage } from '@kelva/contract/staff/governance'
import { api } from '../../../core/server/api'
import { staffQueryKeys, useStaffPages } from '../kit'

/** The filters of the list. The acting person has no control of their own; only links set that filter. */
const AUDIT_FILTER_KEYS = ['action', 'targetType', 'targetId', 'actorId'] as const
export type AuditFilters = Partial<Record<(typeof AUDIT_FILTER_KEYS)[number], string>>

/** Empty filters are left out, so that the same list has only one entry in the cache. */
export function useStaffAudit(filters: AuditFilters) {
  const query = Object.fromEntries(AUDIT_FILTER_KEYS.flatMap((key) => (filters[key] ? [[key, filters[key]]] : [])))
  return useStaffPages<StaffPage<AuditEntry>>({ queryKey: staffQueryKeys.audit(query), path: '/staff/audit', query })
}

export const verifyAuditChain = () => api.get<AuditVerifyResult>('/staff/audit/verify')
