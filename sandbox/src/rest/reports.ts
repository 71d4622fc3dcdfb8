/** Reporting, and the queues in which reports wait: of each community, and of the platform's own team. */

import { isOpenReport, type Report, type ReportContext, type ReportPage } from '@kelva/contract/moderation'
import { reportCreateSchema, reportListQuerySchema, reportPatchSchema } from '@kelva/contract/moderationRequests'
import type { ServerMessage, Snowflake } from '@kelva/contract/records'
import { compareIdStrings } from '@kelva/contract/snowflake'
import type { z } from 'zod'
import { body, type Family, me, param, query } from '../http'
import { moderationRecord } from '../moderation/moderation'
import {
  changeReport,
  communitySnapshot,
  fileReport,
  mayRead,
  messageSnapshot,
  moderatesReport,
  type NewReport,
  peopleOf,
  reportView,
  userSnapshot,
} from '../moderation/reports'
import type { Platform } from '../platform'
import { alreadyDecided, invalid, missingPermission, unknown } from '../refusals'
import { allows, findPlace, moderates, requireCommunity } from '../rights'
import { changeAsStaff, logView } from '../staff/reports'
import type { World } from '../state'
import { messageView, userView } from '../views'

/** Messages around a reported one, on either side. */
const CONTEXT_MESSAGES = 5

/**
 * Returns what `requireCommunity` found, so callers need not look the community up again.
 */
export function requireModerator(world: World, communityId: Snowflake, userId: Snowflake) {
  const entered = requireCommunity(world, communityId, userId)
  if (!moderates(world, entered.community, userId)) throw missingPermission('MODERATE_MEMBERS')
  return entered
}

/** People who may not read a report do not learn that it exists. */
export function requireReport(world: World, reportId: Snowflake, userId: Snowflake): Report {
  const report = world.reports.get(reportId)
  if (!report || !mayRead(world, report, userId)) throw unknown('REPORT')
  return report
}

/** The newest reports that somebody may read and asked for. */
export function reportPage(
  world: World,
  userId: Snowflake,
  { status, severity, targetType, userId: targetUserId, before, limit }: z.output<typeof reportListQuerySchema>,
  belongs: (report: Report) => boolean,
): ReportPage {
  // 'open' and 'resolved' each stand for a group of statuses, split by `isOpenReport`. Any other
  // value must match exactly, and no value lets every report through.
  const hasStatus = (report: Report) => {
    if (status === 'open') return isOpenReport(report)
    if (status === 'resolved') return !isOpenReport(report)
    return !status || status === report.status
  }
  // A map keeps the order of insertion, so reversing the copied values puts the latest filed
  // first. The `before` cursor relies on ids growing in that same order.
  const found = [...world.reports.values()]
    .reverse()
    .filter(
      (report) =>
        belongs(report) &&
        mayRead(world, report, userId) &&
        hasStatus(report) &&
        (!severity || severity === report.severity) &&
        (!targetType || targetType === report.targetType) &&
        (!targetUserId || targetUserId === report.targetUserId) &&
        (!before || compareIdStrings(report.id, before) < 0),
    )
  const page = found.slice(0, limit)
  // People are looked up for this page only. With 30 found and a limit of 25, `next` is the 25th
  // id; with exactly 25 it is null.
  return { reports: page, users: peopleOf(world, page), next: found.length > page.length ? page.at(-1)!.id : null }
}

export const reports: Family = (app, platform) => {
  app.get('/communities/:id/reports', (c) => {
    const { id: userId } = me(c).user
    const { community } = requireModerator(platform.world, param(c, 'id'), userId)
    const asked = query(c, reportListQuerySchema)
    // `reportPage` checks the right to read by itself; this condition only narrows the list to one
    // community.
    return c.json(reportPage(platform.world, userId, asked, ({ communityId }) => communityId === community.id))
  })

  app.get('/communities/:id/reports/:reportId/context', (c) => {
    const { id: userId } = me(c).user
    const { community } = requireModerator(platform.world, param(c, 'id'), userId)
    const report = requireReport(platform.world, param(c, 'reportId'), userId)
    // The caller may be able to read a report from another community, so the one in the path has
    // to match as well.
    if (report.communityId !== community.id) throw unknown('REPORT')
    const { targetUserId } = report
    // A report on a community has no target user, and an id may no longer have an account. In both
    // cases the record is null.
    const isKnown = targetUserId && platform.world.accounts.has(targetUserId)
    return c.json({
      report,
      reporter: userView(platform.world, report.reporterId),
      ...surroundings(platform.world, report, userId),
      user: isKnown ? moderationRecord(platform.world, community, targetUserId, userId) : null,
    } satisfies ReportContext)
  })

  app.post('/reports', async (c) => {
    const { id: userId } = me(c).user
    const given = await body(c, reportCreateSchema)
    const { reason, details } = given
    // The target is resolved first, so a report on something the reporter cannot see is refused
    // before anything is filed.
    return c.json(fileReport(platform, userId, { ...findTarget(platform, userId, given), reason, details }))
  })

  app.get('/reports/:id', (c) => {
    const account = me(c)
    const report = requireReport(platform.world, param(c, 'id'), account.user.id)
    // Whoever may read the report without moderating it acts as staff: that needs the staff
    // permission, and the viewing is logged.
    if (!moderatesReport(platform.world, report, account.user.id)) {
      platform.staff.enter(c, 'reports.view')
      logView(platform, account, report)
    }
    return c.json(reportView(platform.world, report))
  })

  app.patch('/reports/:id', async (c) => {
    const account = me(c)
    const { id: userId } = account.user
    const report = requireReport(platform.world, param(c, 'id'), userId)
    const isStaffWork = !moderatesReport(platform.world, report, userId)
    if (isStaffWork) platform.staff.enter(c, 'reports.manage')
    // `assigneeId` is taken out because whether it applies depends on the rest of the change.
    const { assigneeId, ...change } = await body(c, reportPatchSchema)
    // A report can only be given to somebody who is able to read it.
    if (assigneeId && !mayRead(platform.world, report, assigneeId)) throw unknown('USER')
    // If two people take on the same report, the first one gets it; a decided report can only be reopened.
    const isClaim = change.status === 'REVIEWING'
    // On a decided report, a late claim just gets the current state back, while another decision
    // is refused. Reopening passes, and so does a change without a status.
    if (!isOpenReport(report) && change.status && change.status !== 'OPEN') {
      if (isClaim) return c.json(reportView(platform.world, report))
      throw alreadyDecided()
    }
    // If A holds the report and B sends REVIEWING with B as assignee, A stays. The key is then
    // left out of `wanted` altogether, since spreading false adds nothing. Outside a claim, the
    // given assignee replaces the old one.
    const keepsAssignee = assigneeId === undefined || (isClaim && report.assigneeId !== null)
    const wanted = { ...change, ...(!keepsAssignee && { assigneeId }) }
    if (isStaffWork) changeAsStaff(platform, account, report, wanted)
    else changeReport(platform, report, userId, wanted)
    return c.json(reportView(platform.world, report))
  })
}

/**
 * The reporter's own words are left out here; the route adds them once the target is found.
 */
type Target = Omit<NewReport, 'reason' | 'details'>

/** What is reported, as far as the reporter can see it, with a copy of how it is now. */
function findTarget(
  platform: Platform,
  reporterId: Snowflake,
  { targetType, targetId, communityId }: z.output<typeof reportCreateSchema>,
): Target {
  const { world } = platform
  switch (targetType) {
    case 'MESSAGE': {
      // No such message, no access to its place and no right to read its history all end in the
      // same refusal, so reporting cannot be used to test whether a hidden message exists.
      const message = world.findMessage(targetId)
      const place = message && findPlace(world, message.channelId, reporterId)
      if (!place || !allows(place.rights, 'READ_MESSAGE_HISTORY')) throw unknown('MESSAGE')
      const { authorId: targetUserId } = message
      return {
        targetType,
        targetId,
        targetUserId,
        community: place.community,
        snapshot: messageSnapshot(world, message),
      }
    }
    case 'USER': {
      if (!world.accounts.has(targetId)) throw unknown('USER')
      // Naming a community is optional, but it must be one that `requireCommunity` lets the
      // reporter into. It also shapes the snapshot.
      const community = communityId ? requireCommunity(world, communityId, reporterId).community : null
      const snapshot = userSnapshot(world, targetId, community)
      return { targetType, targetId, targetUserId: targetId, community, snapshot }
    }
    case 'COMMUNITY': {
      const reported = world.communities.get(targetId)
      if (!reported) throw unknown('COMMUNITY')
      const snapshot = communitySnapshot(reported)
      // `community` stays null although the target is one: `targetId` alone says which community
      // is meant.
      return { targetType, targetId, targetUserId: null, community: null, snapshot }
    }
    // Refusing this type here also completes the switch, so every path returns a target or throws.
    case 'CINEMA_SALON':
      throw invalid('Salonlar kendi sayfalarından bildirilir.', 'targetType')
  }
}

/** The reported message where it was said, if the reader may read there. */
function surroundings(world: World, report: Report, userId: Snowflake): Pick<ReportContext, 'channel' | 'messages'> {
  // The channel comes from the snapshot taken when the report was filed, so it is known even if
  // the message has been deleted since. Reports without a message have no surroundings.
  const place = report.snapshot.message && findPlace(world, report.snapshot.message.channelId, userId)
  if (!place || !allows(place.rights, 'READ_MESSAGE_HISTORY')) return { channel: null, messages: [] }
  const live = world.messagesOf(place.id).map((message) => messageView(world, message, userId))
  // Deleted messages keep their place in the conversation but lose their content. The blank fields
  // must follow the spread, or the view's own values would win.
  const deleted = (world.deletedMessages.get(place.id) ?? []).map(
    ({ message, by, at }): ServerMessage => ({
      ...messageView(world, message, userId),
      content: '',
      attachments: [],
      embeds: [],
      poll: null,
      deleted: { by, at },
    }),
  )
  // Live and deleted messages come from two lists; sorting by id puts them back into one order.
  const all = [...live, ...deleted].sort((a, b) => compareIdStrings(a.id, b.id))
  const index = all.findIndex(({ id }) => id === report.targetId)
  // Up to five messages on each side: index 10 gives slice(5, 16), which is 11 messages. For index
  // 2 the start would be -3 and count from the end of the list, so it is raised to 0. A message
  // found in neither list gives no messages.
  return {
    channel: { id: place.id, name: place.thread?.name ?? place.channel?.name ?? '' },
    messages: index < 0 ? [] : all.slice(Math.max(0, index - CONTEXT_MESSAGES), index + CONTEXT_MESSAGES + 1),
  }
}
