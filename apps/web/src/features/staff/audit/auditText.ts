/** The text for a change in the log, in one line, and the link to its target. */
import type { AuditEntry } from '@kelva/contract/staff/governance'
import { path } from '../../../core/server/api'
import { MISSING } from '../kit'

export function auditTargetPath({ action, targetType, targetId }: AuditEntry): string | null {
  if (!targetId) return null
  switch (targetType) {
    case 'USER':
      return path`/staff/users/${targetId}`
    case 'COMMUNITY':
      return path`/staff/communities/${targetId}`
    case 'REPORT':
      return path`/staff/reports?scope=all&report=${targetId}`
    case 'SETTING':
      return '/staff/settings'
    case 'APPROVAL':
      return '/staff/approvals'
    case 'CONTENT_GRANT':
      return '/staff/content?tab=private'
    case 'MARKET_ORDER':
      return action.startsWith('PAYMENT_') ? '/staff/payments' : null
    default:
      return null
  }
}

function valueText(value: unknown): string {
  if (value == null) return MISSING
  if (Array.isArray(value)) return value.length > 0 ? value.map(valueText).join(', ') : MISSING
  return typeof value === 'object' ? JSON.stringify(value) : String(value)
}

/** Null for an entry that contains no changed values. */
export function formatAuditDiff(details: AuditEntry['details']): string | null {
  if (!('old' in details && 'new' in details)) return null
  return `${valueText(details.old)} → ${valueText(details.new)}`
}
