import type { AuditEntry, AuditVerifyResult, StaffPage } from '@kelva/contract/staff/governance'
import { api } from '../../../core/server/api'
import { staffQueryKeys, useStaffPages } from '../kit'

/** What the list can be narrowed by. The person who acted has no control of their own; links bring them. */
const AUDIT_FILTER_KEYS = ['action', 'targetType', 'targetId', 'actorId'] as const
export type AuditFilters = Partial<Record<(typeof AUDIT_FILTER_KEYS)[number], string>>

/** With those filters only that say something, so that one list has one entry in the cache. */
export function useStaffAudit(filters: AuditFilters) {
  const query = Object.fromEntries(AUDIT_FILTER_KEYS.flatMap((key) => (filters[key] ? [[key, filters[key]]] : [])))
  return useStaffPages<StaffPage<AuditEntry>>({ queryKey: staffQueryKeys.audit(query), path: '/staff/audit', query })
}

export const verifyAuditChain = () => api.get<AuditVerifyResult>('/staff/audit/verify')
