/** What moderators do to people, what is known of each, and the numbers of a community's moderation. */

import { DAY_MS } from '@kelva/contract/durations'
import {
  ACTION_PERMISSIONS,
  AUTOMOD_MODERATOR_ID,
  type AutoModAction,
  isOpenReport,
  type ModerationAction,
  type ModerationCase,
  type ModerationSummary,
  REPORT_SEVERITIES,
  type ReportSeverity,
} from '@kelva/contract/moderation'
import { caseListQuerySchema, moderationCaseCreateSchema } from '@kelva/contract/moderationRequests'
import { isTimedOut } from '@kelva/contract/permissions'
import type { Snowflake } from '@kelva/contract/records'
import { compareIdStrings } from '@kelva/contract/snowflake'
import type { z } from 'zod'
import { body, type Family, me, param, query } from '../http'
import {
  banUser,
  casesOf,
  caseView,
  deleteMessage,
  kickMember,
  moderationRecord,
  recordCase,
  timeOutMember,
} from '../moderation/moderation'
import { changeReport, mayRead, openReports } from '../moderation/reports'
import { safetyView } from '../moderation/safety'
import type { Platform } from '../platform'
import { alreadyDecided, forbidden, missingPermission, unknown } from '../refusals'
import { allows, requireLowerMember, requirePlace } from '../rights'
import type { CommunityState } from '../state'
import { communityBrief, userView } from '../views'
import { requireModerator, requireReport } from './reports'

/**
 * Lets moderators list and create cases, look up one person's record and read a summary of a
 * community's moderation. Every endpoint enters through requireModerator. A new case passes the
 * permission and report checks, then act calls take, which carries out the action and returns the
 * recorded case, and act notifies the person where a notice exists. Only after that is a linked
 * report closed. The summary is computed from the stored state on each request.
 */
const RECENT_ACTIONS = 10

/**
 * The shape after parsing, so values that the schema fills in or converts are already in their
 * final form.
 */
type CaseRequest = z.output<typeof moderationCaseCreateSchema>

export const cases: Family = (app, platform) => {
  const enter = (communityId: Snowflake, userId: Snowflake) => requireModerator(platform.world, communityId, userId)

  app.get('/communities/:id/cases', (c) => {
    const { community } = enter(param(c, 'id'), me(c).user.id)
    const { userId, type, moderatorId, before, limit } = query(c, caseListQuerySchema)
    // A filter that was not given lets everything pass, and those given must all match. The before
    // id itself is excluded.
    const found = casesOf(platform.world, community.id).filter(
      (one) =>
        (!userId || userId === one.targetUserId) &&
        (!type || type === one.type) &&
        (!moderatorId || moderatorId === one.moderatorId) &&
        (!before || compareIdStrings(one.id, before) < 0),
    )
    // Relies on casesOf giving the newest first. With 51 matches and a limit of 50, next is the id
    // of the 50th case. The request with that id finds one case and answers next null.
    const page = found.slice(0, limit)
    return c.json({
      cases: page.map((one) => caseView(platform.world, one)),
      next: found.length > page.length ? page.at(-1)!.id : null,
    })
  })

  app.post('/communities/:id/cases', async (c) => {
    const { id: actorId } = me(c).user
    const { community, rights } = enter(param(c, 'id'), actorId)
    const given = await body(c, moderationCaseCreateSchema)
    // Applies to every action, so moderators can't even write a note about themselves.
    if (given.userId === actorId) throw forbidden('Kendine moderasyon eylemi uygulayamazsın.')
    if (!platform.world.accounts.has(given.userId)) throw unknown('USER')
    // An action without an entry in ACTION_PERMISSIONS needs nothing beyond the right to enter as
    // a moderator.
    const permission = ACTION_PERMISSIONS[given.action]
    // What may be done to a message is decided by its channel.
    if (permission && given.action !== 'DELETE_MESSAGE' && !allows(rights, permission)) {
      throw missingPermission(permission)
    }
    const report = given.reportId ? requireReport(platform.world, given.reportId, actorId) : null
    // The actor may have access to reports of several communities. One from elsewhere is treated
    // as unknown, so a case never links to another community's report.
    if (report && report.communityId !== community.id) throw unknown('REPORT')

    // Comes before the report is touched: if the action is refused, it throws here and the report
    // stays open.
    const recorded = act(platform, community, actorId, given)
    // A report that is no longer open is left as it is. An existing assignee is kept, and
    // otherwise the acting moderator becomes the assignee.
    if (report && given.resolveReport && isOpenReport(report)) {
      changeReport(platform, report, actorId, { status: 'ACTIONED', assigneeId: report.assigneeId ?? actorId })
    }
    return c.json(recorded)
  })

  app.get('/communities/:id/moderation/users/:userId', (c) => {
    const { id: readerId } = me(c).user
    const { community } = enter(param(c, 'id'), readerId)
    const userId = param(c, 'userId')
    if (!platform.world.accounts.has(userId)) throw unknown('USER')
    return c.json(moderationRecord(platform.world, community, userId, readerId))
  })

  app.get('/communities/:id/moderation/summary', (c) => {
    const { id: userId } = me(c).user
    return c.json(summaryOf(platform, enter(param(c, 'id'), userId).community, userId))
  })
}

/** The person is told what was done to them, in their own language. */
const NOTICES: Partial<Record<ModerationAction, { tr: string; en: string }>> = {
  WARN: { tr: 'Uyarıldın', en: 'You were warned' },
  TIMEOUT: { tr: 'Zaman aşımına alındın', en: 'You were timed out' },
  UNTIMEOUT: { tr: 'Zaman aşımın kaldırıldı', en: 'Your timeout was removed' },
  KICK: { tr: 'Topluluktan atıldın', en: 'You were kicked' },
  BAN: { tr: 'Topluluktan yasaklandın', en: 'You were banned' },
}

/**
 * Carries out the action and then tells the person. A refusal in take throws before the notice, so
 * nobody is told of something that did not happen. NOTE and DELETE_MESSAGE have no entry in
 * NOTICES and therefore pass without a notification.
 */
function act(platform: Platform, community: CommunityState, actorId: Snowflake, given: CaseRequest): ModerationCase {
  const { userId, action, reason, reportId } = given
  const fields = { reason, reportIds: reportId ? [reportId] : [] }
  const recorded = take(platform, community, actorId, given, fields)
  const notice = NOTICES[action]
  if (notice) {
    // Turkish is the fallback for every locale other than 'en'.
    const language = platform.account(userId).settings.locale === 'en' ? 'en' : 'tr'
    platform.notify(userId, {
      type: 'SYSTEM',
      tab: 'system',
      community: communityBrief(community),
      extra: { title: `${community.name}: ${notice[language]}`, body: reason },
    })
  }
  return recorded
}

/**
 * Performs the action and returns its case. Notes, message deletions and bans are handled first
 * because their target need not be a member any more. Everything after them needs a current member
 * ranked below the actor, so a new action must be placed on the right side of that check.
 */
function take(
  platform: Platform,
  community: CommunityState,
  actorId: Snowflake,
  { userId, action, durationSec = 0, deleteMessageSeconds, messageId, reason }: CaseRequest,
  fields: { reason: string; reportIds: Snowflake[] },
): ModerationCase {
  const { world } = platform
  // No rank is compared, so a note can also be written about people of higher rank or outside the
  // community.
  if (action === 'NOTE') {
    platform.log(community, actorId, 'MODERATION_NOTE', userId)
    return recordCase(platform, community, actorId, 'NOTE', userId, fields)
  }
  if (action === 'DELETE_MESSAGE') {
    const message = messageId ? world.findMessage(messageId) : undefined
    // The message must be in this community and written by the named person. Otherwise the case
    // would be recorded against somebody who did not write it. A missing messageId ends here as
    // well.
    if (message?.communityId !== community.id || message.authorId !== userId) throw unknown('MESSAGE')
    // MANAGE_MESSAGES is checked in the message's own channel, which is why the endpoint skips its
    // general permission check for this action.
    requirePlace(world, message.channelId, actorId, 'MANAGE_MESSAGES')
    // Rank can only be compared while the author is a member. Messages of people who left can
    // still be deleted.
    if (community.members.has(userId)) requireLowerMember(community, actorId, userId)
    return deleteMessage(platform, community, actorId, message, fields)!
  }
  if (action === 'BAN') {
    if (community.bans.has(userId)) throw alreadyDecided()
    // People outside the community can be banned too. Only for members is the rank compared.
    if (community.members.has(userId)) requireLowerMember(community, actorId, userId)
    return banUser(platform, community, actorId, userId, deleteMessageSeconds, fields)
  }

  const member = requireLowerMember(community, actorId, userId)
  switch (action) {
    case 'WARN':
      platform.log(community, actorId, 'MEMBER_WARN', userId, { reason })
      return recordCase(platform, community, actorId, 'WARN', userId, fields)
    case 'KICK':
      return kickMember(platform, community, actorId, userId, fields)
    case 'TIMEOUT': {
      // The duration is in seconds and the clock in milliseconds: 600 seconds add 600000 to the
      // current time.
      const until = world.iso(platform.now() + durationSec * 1000)
      return timeOutMember(platform, community, actorId, userId, until, fields)!
    }
    case 'UNTIMEOUT':
      // A timeout that has already run out counts as none, so lifting it is refused as already
      // decided. Passing null below clears the end time.
      if (!isTimedOut(member, platform.now())) throw alreadyDecided()
      return timeOutMember(platform, community, actorId, userId, null, fields)!
  }
}

function summaryOf(platform: Platform, community: CommunityState, userId: Snowflake): ModerationSummary {
  const { world } = platform
  const now = platform.now()
  // Returns a filter for anything with a createdAt. within(7) keeps what is younger than seven
  // times DAY_MS, and an entry exactly that old is left out.
  const within = (days: number) => (one: { createdAt: string }) => Date.parse(one.createdAt) > now - days * DAY_MS
  // Reports the reader may not read are left out of the counts too, so two moderators can see
  // different numbers for the same community.
  const open = openReports(world, community.id).filter((report) => mayRead(world, report, userId))
  const recorded = casesOf(world, community.id)
  // Checked against the current time, so members whose timeoutUntil has passed are not listed.
  const silent = [...community.members.values()].filter((member) => isTimedOut(member, now))
  const { raidJoinThreshold, raidAutoPause, joinsLastMinute, invitesPausedUntil } = safetyView(community, now)

  const caught = community.automodExecutions.filter(within(7))
  // Counts executions of the last seven days by the type of action taken.
  const timesOf = (type: AutoModAction['type']) => caught.filter(({ action }) => action.type === type).length

  const actions = new Map<Snowflake, number>()
  // Counts cases per moderator over 30 days and leaves out those recorded by automod. Cases by A,
  // B, A and automod give A 2 and B 1, and the result is sorted by that count, highest first.
  for (const { moderatorId } of recorded.filter(within(30))) {
    if (moderatorId !== AUTOMOD_MODERATOR_ID) actions.set(moderatorId, (actions.get(moderatorId) ?? 0) + 1)
  }
  return {
    reports: {
      open: open.length,
      reviewing: open.filter(({ status }) => status === 'REVIEWING').length,
      bySeverity: Object.fromEntries(
        REPORT_SEVERITIES.map((severity) => [severity, open.filter((report) => report.severity === severity).length]),
      ) as Record<ReportSeverity, number>,
    },
    recentActions: recorded.slice(0, RECENT_ACTIONS).map((one) => caseView(world, one)),
    timeouts: {
      active: silent.length,
      members: silent.map((member) => ({ user: userView(world, member.userId), until: member.timeoutUntil! })),
    },
    bans: { total: community.bans.size, last7d: [...community.bans.values()].filter(within(7)).length },
    automod: {
      actions7d: caught.length,
      blocked7d: timesOf('BLOCK_MESSAGE'),
      alerts7d: timesOf('SEND_ALERT'),
      timeouts7d: timesOf('TIMEOUT'),
      rules: community.automodRules.size,
      enabledRules: [...community.automodRules.values()].filter(({ enabled }) => enabled).length,
    },
    moderators: [...actions]
      .sort(([, a], [, b]) => b - a)
      .map(([moderatorId, count]) => ({ moderatorId, user: userView(world, moderatorId), actions: count })),
    raid: { threshold: raidJoinThreshold, autoPause: raidAutoPause, joinsLastMinute, invitesPausedUntil },
  }
}
