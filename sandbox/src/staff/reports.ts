/** Reports in the hands of the platform's own staff, whose log holds what they look at and decide. */
import { isOpenReport, type Report } from '@kelva/contract/moderation'
import { changeReport } from '../moderation/reports'
import type { Platform } from '../platform'
import type { Account } from '../state'
import { judgeSalons } from './cinema'
import type { Target } from './state'

/** Pages read a report again after every change; that is still the same look. */
const SAME_LOOK_MS = 10 * 60_000

const reportTarget = ({ id, reason }: Report): Target => ({ type: 'REPORT', id, label: reason })

export function logView(platform: Platform, actor: Account, report: Report) {
  const since = platform.now() - SAME_LOOK_MS
  const isSameLook = platform.world.staff.audit.some(
    ({ action, target, actorId, createdAt }) =>
      action === 'REPORT_VIEW' &&
      target?.id === report.id &&
      actorId === actor.user.id &&
      Date.parse(createdAt) > since,
  )
  if (!isSameLook) platform.staff.log(actor, 'REPORT_VIEW', reportTarget(report))
}

export function changeAsStaff(platform: Platform, actor: Account, report: Report, change: Partial<Report>) {
  const { status, assigneeId } = report
  changeReport(platform, report, actor.user.id, change)
  platform.staff.log(actor, 'REPORT_UPDATE', reportTarget(report), {
    reason: report.resolution,
    old: { status, assigneeId },
    new: { status: report.status, assigneeId: report.assigneeId },
  })
  if (report.status === 'ACTIONED' && status !== 'ACTIONED') judgeSalons(platform, report)
}

/** An action on a report closes it, but keeps a resolution that a colleague has written already. */
export function closeAsActioned(platform: Platform, actor: Account, report: Report, resolution: string) {
  if (!isOpenReport(report)) return
  const assigneeId = report.assigneeId ?? actor.user.id
  changeAsStaff(platform, actor, report, { status: 'ACTIONED', resolution, assigneeId })
}
