/** The contents of a list of reports: its filters in the address and in requests, and the place of a changed report. */

import {
  REPORT_SEVERITIES,
  REPORT_TARGET_TYPES,
  type Report,
  type ReportPage,
  type ReportSeverity,
  type ReportStatus,
  type ReportTargetType,
  type ReportWithUsers,
} from '@kelva/contract/moderation'
import type { User } from '@kelva/contract/records'
import { compareIdStrings } from '@kelva/contract/snowflake'
import type { InfiniteData } from '@tanstack/react-query'

export const REPORT_STATUS_FILTERS = ['open', 'reviewing', 'actioned', 'dismissed', 'all'] as const
export type ReportStatusFilter = (typeof REPORT_STATUS_FILTERS)[number]

export interface ReportFilters {
  /** `open` includes reports in review. */
  status: ReportStatusFilter
  /** An empty text means all of them, here and below. */
  severity: ReportSeverity | ''
  type: ReportTargetType | ''
}

export const DEFAULT_REPORT_FILTERS: ReportFilters = { status: 'open', severity: '', type: '' }

/** The most serious first, as filters and the dashboard list them. */
export const REPORT_SEVERITY_ORDER: readonly ReportSeverity[] = REPORT_SEVERITIES.toReversed()

const STATUSES: Record<ReportStatusFilter, readonly ReportStatus[] | null> = {
  open: ['OPEN', 'REVIEWING'],
  reviewing: ['REVIEWING'],
  actioned: ['ACTIONED'],
  dismissed: ['DISMISSED'],
  all: null,
}

// ── In the address and in requests ──────────────────────────────────────────────────────────────────────────────────

const known = <Value extends string>(values: readonly Value[], text: string | null): Value | undefined =>
  values.find((value) => value === text)

export function parseReportFilters(params: URLSearchParams): ReportFilters {
  return {
    status: known(REPORT_STATUS_FILTERS, params.get('status')) ?? 'open',
    severity: known(REPORT_SEVERITIES, params.get('severity')) ?? '',
    type: known(REPORT_TARGET_TYPES, params.get('type')?.toUpperCase() ?? null) ?? '',
  }
}

/** The parameters of changed filters; an empty one is left out of the address. */
export const reportFiltersInAddress = (changes: Partial<ReportFilters>): Record<string, string> =>
  Object.fromEntries(
    Object.entries(changes).map(([name, value]) => [name, value === 'open' ? '' : value.toLowerCase()]),
  )

export function reportFiltersToQuery({ status, severity, type }: ReportFilters) {
  return {
    // The filter `open` includes more than the status of that name.
    status: status === 'open' ? status : STATUSES[status]?.[0],
    severity: severity || undefined,
    targetType: type || undefined,
  }
}

// ── In lists ────────────────────────────────────────────────────────────────────────────────────────────────────────

export function reportMatchesFilters(report: Report, { status, severity, type }: ReportFilters): boolean {
  return (
    (STATUSES[status]?.includes(report.status) ?? true) &&
    (!severity || severity === report.severity) &&
    (!type || type === report.targetType)
  )
}

export type ReportList = InfiniteData<ReportPage>

export function splitReportUsers({ users, ...report }: ReportWithUsers): { report: Report; users: User[] } {
  return { report, users: Object.values(users ?? {}) }
}

/** Returns the list with a new or changed report in its place, or without it; the same list when nothing changes. */
export function mergeReportIntoList(list: ReportList, payload: ReportWithUsers, filters: ReportFilters): ReportList {
  const { report, users } = splitReportUsers(payload)
  const pages = placeReport(addUsers(list.pages, users), report, reportMatchesFilters(report, filters))
  return pages === list.pages ? list : { ...list, pages }
}

function addUsers(pages: ReportPage[], users: readonly User[]): ReportPage[] {
  const [first, ...others] = pages
  const named = new Set(pages.flatMap((page) => page.users.map(({ id }) => id)))
  const added = users.filter(({ id }) => !named.has(id))
  return first && added.length > 0 ? [{ ...first, users: [...first.users, ...added] }, ...others] : pages
}

function placeReport(pages: ReportPage[], report: Report, belongs: boolean): ReportPage[] {
  const isSame = ({ id }: Report) => id === report.id
  const put = (index: number, reports: Report[]) => pages.with(index, { ...pages[index]!, reports })

  if (pages.some(({ reports }) => reports.some(isSame))) {
    return pages.map((page) => {
      if (!page.reports.some(isSame)) return page
      const reports = belongs
        ? page.reports.map((one) => (isSame(one) ? report : one))
        : page.reports.filter((one) => !isSame(one))
      return { ...page, reports }
    })
  }
  if (!belongs || pages.length === 0) return pages

  const isOlder = ({ id }: Report) => compareIdStrings(id, report.id) < 0
  const page = pages.findIndex(({ reports }) => reports.some(isOlder))
  if (page >= 0) {
    const { reports } = pages[page]!
    return put(page, reports.toSpliced(reports.findIndex(isOlder), 0, report))
  }
  // Older than all loaded reports. One that is older than the cursor comes with a page that has not been loaded yet.
  const last = pages.length - 1
  const { reports, next } = pages[last]!
  return next && compareIdStrings(report.id, next) < 0 ? pages : put(last, [...reports, report])
}
