/** The platform's own queue of reports, and what only its staff can do about one. */

import { isOpenReport, type Report } from '@kelva/contract/moderation'
import { reportListQuerySchema } from '@kelva/contract/moderationRequests'
import { BulkReportsRequest, ReasonRequest, SuspendUserRequest } from '@kelva/contract/staff/requests'
import type { Context } from 'hono'
import { body, type Env, type Family, param, query } from '../http'
import { removeForEverybody } from '../moderation/moderation'
import { mayRead, reportView } from '../moderation/reports'
import { unknown } from '../refusals'
import { anyCommunity } from '../staff/communities'
import { changeAsStaff, closeAsActioned } from '../staff/reports'
import { suspendAccount, suspendCommunity } from '../staff/suspensions'
import type { Account } from '../state'
import { reportPage, requireReport } from './reports'

/**
 * Gives staff the queue of reports and the actions that can settle one: a change of many at once,
 * removing the message, or suspending the user or the community. The single actions share one
 * path: check the permission, find the report as this person may read it, read the reason, act,
 * and close the report as actioned. Suspensions receive the closing step as a callback, because
 * they may not take effect at once.
 */
export const staffReports: Family = (app, platform) => {
  const { staff } = platform
  // Looks the report up on behalf of the acting account, so requireReport can judge whether this
  // person may read it.
  const asked = (c: Context<Env>, actor: Account): Report =>
    requireReport(platform.world, param(c, 'id'), actor.user.id)

  app.get('/staff/reports', (c) => {
    const { user } = staff.enter(c, 'reports.view')
    const filters = query(c, reportListQuerySchema)
    // Unless the scope is 'all', the queue holds just the reports that belong to no community.
    const belongs = ({ communityId }: Report) => filters.scope === 'all' || !communityId
    return c.json(reportPage(platform.world, user.id, filters, belongs))
  })

  app.post('/staff/reports/bulk', async (c) => {
    const actor = staff.enter(c, 'reports.manage')
    const { ids, status, resolution } = await body(c, BulkReportsRequest)
    // One unsuitable id does not fail the whole request. If B of A, B and C is already closed, the
    // answer is updated A and C, skipped B. The callback also makes the change, so the filter must
    // run exactly once.
    const updated = ids.filter((id) => {
      const report = platform.world.reports.get(id)
      // A report that a colleague has closed meanwhile stays as they decided.
      if (!report || !mayRead(platform.world, report, actor.user.id) || !isOpenReport(report)) return false
      // An open report that already has the wanted status is left alone and counted as skipped, so
      // no change without effect is made.
      if (report.status === status) return false
      // A report that nobody has taken goes to the person acting; an existing assignee keeps it.
      // The resolution is added below only when one was given, so that an absent one does not
      // overwrite anything.
      const assigneeId = report.assigneeId ?? actor.user.id
      changeAsStaff(platform, actor, report, { status, assigneeId, ...(resolution && { resolution }) })
      return true
    })
    return c.json({ updated, skipped: ids.filter((id) => !updated.includes(id)) })
  })

  app.post('/staff/reports/:id/remove-message', async (c) => {
    const actor = staff.change(c, 'reports.manage')
    const report = asked(c, actor)
    const { reason } = await body(c, ReasonRequest)
    // Checked before the search, since targetId is the id of a message only for this type of
    // report.
    if (report.targetType !== 'MESSAGE') throw unknown('MESSAGE')
    const message = platform.world.findMessage(report.targetId)
    // Its author or a moderator may have deleted it already.
    if (message) {
      removeForEverybody(platform, message)
      staff.log(actor, 'MESSAGE_REMOVE', { type: 'MESSAGE', id: message.id }, { reason, reportId: report.id })
    }
    // The report was dismissed, but the staff have now acted on it.
    const isReversed = report.status === 'DISMISSED'
    // A dismissed report is no longer open, so its decision is replaced explicitly and the reason
    // becomes the new resolution. This also happens when the message was already gone.
    if (isReversed) changeAsStaff(platform, actor, report, { status: 'ACTIONED', resolution: reason })
    else closeAsActioned(platform, actor, report, reason)
    return c.json(reportView(platform.world, report))
  })

  app.post('/staff/reports/:id/suspend-user', async (c) => {
    const actor = staff.change(c, 'users.suspend')
    const report = asked(c, actor)
    const given = await body(c, SuspendUserRequest)
    // A report need not name a user, and the account may be missing as well. Both cases end in the
    // same refusal.
    const account = report.targetUserId ? platform.world.accounts.get(report.targetUserId) : undefined
    if (!account) throw unknown('USER')
    // Handed over instead of called here: suspendAccount may answer with an approval, and then the
    // caller gets that approval in place of the report.
    const whenDone = () => closeAsActioned(platform, actor, report, given.reason)
    const { approval } = suspendAccount(platform, actor, account, { ...given, whenDone })
    return c.json(approval ? { approval } : reportView(platform.world, report))
  })

  app.post('/staff/reports/:id/suspend-community', async (c) => {
    const actor = staff.change(c, 'communities.suspend')
    const report = asked(c, actor)
    const { reason } = await body(c, ReasonRequest)
    // A report about a community names it as its target. For other reports it is the community
    // they belong to, and a report with neither is refused.
    const communityId = report.targetType === 'COMMUNITY' ? report.targetId : report.communityId
    const community = communityId ? anyCommunity(platform.world, communityId) : undefined
    if (!community) throw unknown('COMMUNITY')
    const whenDone = () => closeAsActioned(platform, actor, report, reason)
    return c.json(suspendCommunity(platform, actor, community, { reason, whenDone }))
  })
}
