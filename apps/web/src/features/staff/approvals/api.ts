import type { Snowflake } from '@kelva/contract/records'
import type { ApprovalRequest, StaffPage } from '@kelva/contract/staff/governance'
import { api, path } from '../../../core/server/api'
import { staffQueryKeys, useStaffPages } from '../kit'

const REFRESH_MS = 60_000

export type ApprovalView = 'pending' | 'history'
export type Decision = 'approve' | 'reject' | 'cancel'

export const useStaffApprovals = (view: ApprovalView) =>
  useStaffPages<StaffPage<ApprovalRequest>>({
    queryKey: staffQueryKeys.approvals(view),
    path: '/staff/approvals',
    query: { view },
    refetchInterval: REFRESH_MS,
  })

/** Returns nothing: callers would take an approval in the answer for a new one that waits. */
export async function decide(id: Snowflake, decision: Decision, note: string): Promise<void> {
  await api.post(path`/staff/approvals/${id}/${decision}`, note ? { note } : undefined)
}
