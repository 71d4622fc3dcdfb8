/** What only the platform's staff do about reports. Reading and deciding on one is moderation's. */
import { type QueryClient, useQueryClient } from '@tanstack/react-query'
import { useMemo } from 'react'
import type { ReportWithUsers } from '../../../core/domain/moderation'
import type { SuspendDuration } from '../../../core/domain/staff/choices'
import type { MaybeHeld } from '../../../core/domain/staff/governance'
import type { Snowflake } from '../../../core/records'
import { api, path } from '../../../core/server/api'
import { applyReportUpdate, refreshStaffReport, watchReport } from '../../moderation'
import { isHeld } from '../kit'

export const BULK_STATUSES = ['REVIEWING', 'ACTIONED', 'DISMISSED'] as const
export type BulkStatus = (typeof BULK_STATUSES)[number]

export const changeReports = (ids: readonly Snowflake[], status: BulkStatus, resolution: string) =>
  api.post<{ updated: Snowflake[]; skipped: Snowflake[] }>('/staff/reports/bulk', {
    ids,
    status,
    ...(resolution && { resolution }),
  })

type Answer = ReportWithUsers | Required<MaybeHeld>

async function act(cache: QueryClient, reportId: Snowflake, action: string, body: object): Promise<Answer> {
  const watch = watchReport(reportId)
  try {
    const answer = await api.post<Answer>(path`/staff/reports/${reportId}/${action}`, body)
    if (isHeld(answer)) refreshStaffReport(cache, reportId)
    // What the gateway has told meanwhile may be newer than the answer.
    else if (!watch.hasNews()) applyReportUpdate(cache, answer as ReportWithUsers)
    return answer
  } catch (error) {
    refreshStaffReport(cache, reportId)
    throw error
  } finally {
    watch.stop()
  }
}

/** Acts on what was reported, and shows in every list and case what has become of the report. */
export function useReportActions(reportId: Snowflake) {
  const cache = useQueryClient()
  return useMemo(
    () => ({
      removeMessage: (reason: string) => act(cache, reportId, 'remove-message', { reason }),
      suspendUser: (duration: SuspendDuration, reason: string) =>
        act(cache, reportId, 'suspend-user', { duration, reason }),
      suspendCommunity: (reason: string) => act(cache, reportId, 'suspend-community', { reason }),
    }),
    [cache, reportId],
  )
}
