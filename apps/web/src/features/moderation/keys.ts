/** The cache keys of moderation data. Invalidating a key also invalidates every longer one that begins with it. */
import type { Snowflake } from '@kelva/contract/records'
import type { ReportFilters } from './reportFilters'

/** The platform's own queue, or the reports of every community as well. */
export type StaffScope = 'platform' | 'all'

export type ReportSource = { kind: 'community'; communityId: Snowflake } | { kind: 'staff'; scope: StaffScope }

export const moderationKeys = {
  all: ['moderation'] as const,
  community: (id: Snowflake) => ['moderation', id] as const,
  summary: (id: Snowflake) => ['moderation', id, 'summary'] as const,
  reportsAll: (id: Snowflake) => ['moderation', id, 'reports'] as const,
  reports: (id: Snowflake, { status, severity, type }: ReportFilters) =>
    ['moderation', id, 'reports', status, severity, type] as const,
  contextAll: (id: Snowflake) => ['moderation', id, 'context'] as const,
  context: (id: Snowflake, reportId: Snowflake) => ['moderation', id, 'context', reportId] as const,
  user: (id: Snowflake, userId: Snowflake) => ['moderation', id, 'user', userId] as const,
  staffReportsAll: ['moderation', 'staff', 'reports'] as const,
  staffReports: (scope: StaffScope, { status, severity, type }: ReportFilters) =>
    ['moderation', 'staff', 'reports', scope, status, severity, type] as const,
  staffReport: (reportId: Snowflake) => ['moderation', 'staff', 'report', reportId] as const,
}

/** The filters at the end of a list's key. */
export function filtersOfKey(key: readonly unknown[]): ReportFilters {
  const [status, severity, type] = key.slice(-3) as [
    ReportFilters['status'],
    ReportFilters['severity'],
    ReportFilters['type'],
  ]
  return { status, severity, type }
}
