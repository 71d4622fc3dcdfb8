/** The target of an entry of the audit log. */

import type { AuditLogEntry } from '@kelva/contract/communities'
import { DAY_MS, WEEK_MS } from '@kelva/contract/durations'
import type { Snowflake } from '@kelva/contract/records'
import { auditValueText } from './auditChanges'

/** How far back the list goes, in ms. */
const AUDIT_DATE_RANGES = { '24h': DAY_MS, '7d': WEEK_MS, '30d': 30 * DAY_MS, all: Number.POSITIVE_INFINITY }
export type AuditDateRange = keyof typeof AUDIT_DATE_RANGES
/**
 * Object.keys keeps the order in which these keys are written, so the choices appear from the
 * shortest range to the longest.
 */
export const AUDIT_DATE_RANGE_IDS = Object.keys(AUDIT_DATE_RANGES) as AuditDateRange[]

/**
 * The limit itself still counts as inside. An entry eight days old fails 7d and passes 30d. A date
 * that can't be parsed gives NaN and passes only for all.
 */
export function isInAuditRange(createdAt: string, range: AuditDateRange, now = Date.now()): boolean {
  return range === 'all' || now - Date.parse(createdAt) <= AUDIT_DATE_RANGES[range]
}

export interface AuditTarget {
  kind: 'role' | 'channel' | 'user' | 'invite' | 'community' | 'unknown'
  id?: Snowflake | null
  /** The name when the entry was written, used while nothing newer is known. */
  hint?: string
}

/**
 * Users and communities get no hint; the other kinds take one from the entry's own changes.
 */
export function auditTarget({ targetType, targetId: id, changes }: AuditLogEntry): AuditTarget {
  const hint = (key: string) => {
    const change = changes.find((one) => one.key === key)
    // The new value wins, so a rename gives the later name. A deletion that recorded only the old
    // name falls back to that.
    return auditValueText(change?.new) ?? auditValueText(change?.old)
  }
  switch (targetType) {
    case 'ROLE':
      return { kind: 'role', id, hint: hint('name') }
    case 'CHANNEL':
      return { kind: 'channel', id, hint: hint('name') }
    case 'MEMBER':
    case 'USER':
      return { kind: 'user', id }
    case 'INVITE':
      return { kind: 'invite', id, hint: hint('code') }
    case 'COMMUNITY':
      return { kind: 'community', id }
    default:
      return { kind: 'unknown', id, hint: hint('name') }
  }
}
