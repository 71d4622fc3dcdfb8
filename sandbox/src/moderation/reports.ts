/** What people report: who gets to read it, how urgent it is, and the copy of what was said at that moment. */
import { HOUR_MS } from '@kelva/contract/durations'
import {
  isOpenReport,
  isPlatformOnlyReason,
  type Report,
  type ReportReason,
  type ReportReceipt,
  type ReportSeverity,
  type ReportSnapshot,
  type ReportTargetType,
  type ReportWithUsers,
} from '@kelva/contract/moderation'
import type { Snowflake, User } from '@kelva/contract/records'
import { hasStaffPermission } from '@kelva/contract/staff/roles'
import type { Platform } from '../platform'
import { tooFast } from '../refusals'
import { isClosedByAge, moderates } from '../rights'
import type { CommunityState, MessageState, SalonState, World } from '../state'
import { attachmentView, communityBrief, userView } from '../views'

/**
 * Counted for each reporter over the last sixty minutes, whatever was reported and whatever became
 * of it since.
 */
const REPORTS_PER_HOUR = 20

/**
 * The `Record` type demands an entry for each reason, so a new reason does not compile until it
 * has a severity.
 */
const SEVERITIES: Record<ReportReason, ReportSeverity> = {
  CHILD_SAFETY: 'critical',
  SELF_HARM: 'critical',
  THREAT: 'high',
  HATE: 'high',
  HARASSMENT: 'medium',
  NSFW: 'medium',
  IMPERSONATION: 'medium',
  SPAM: 'low',
  COPYRIGHT: 'low',
  OTHER: 'low',
}

// ── Who reads them ──────────────────────────────────────────────────────────────────────────────────────────────────

export const openReports = (world: World, communityId: Snowflake): Report[] =>
  [...world.reports.values()].filter((report) => report.communityId === communityId && isOpenReport(report))

/**
 * Looks at the staff role alone; moderating a community gives no right here.
 */
export const reviewsForPlatform = (world: World, userId: Snowflake): boolean =>
  hasStaffPermission(world.accounts.get(userId)?.user.staffRole, 'reports.view')

/** Whether the report is for this person as one of its community's moderators, not as one of the platform's staff. */
export function moderatesReport(world: World, { communityId }: Report, userId: Snowflake): boolean {
  // Reports for the platform have no community, and a community may be gone by now; both give
  // false.
  const community = communityId ? world.communities.get(communityId) : undefined
  return Boolean(community && moderates(world, community, userId))
}

/** Reporters are promised that whom they report does not learn of them, even among moderators. */
export function mayRead(world: World, report: Report, userId: Snowflake): boolean {
  const { message } = report.snapshot
  // These refusals come before any right is looked at, so they hold for moderators and staff
  // alike. A message from a channel that is closed to the reader by age stays closed inside a
  // report too.
  if (report.targetUserId === userId || (message && isClosedByAge(world, message.channelId, userId))) return false
  return moderatesReport(world, report, userId) || reviewsForPlatform(world, userId)
}

/** The people who are told of the report at once; the platform's team requests the reports of communities itself. */
function readersOf(world: World, report: Report): Snowflake[] {
  // For a community's report only its members are gone through, so staff outside it are not told.
  // Without a community all accounts are candidates, and `mayRead` leaves just the staff who may
  // view reports.
  const community = report.communityId ? world.communities.get(report.communityId) : undefined
  const candidates = community ? community.members.keys() : world.accounts.keys()
  return [...candidates].filter((userId) => mayRead(world, report, userId))
}

const namedIn = ({ reporterId, assigneeId, targetUserId }: Report) => [reporterId, assigneeId, targetUserId]

/**
 * Somebody named twice appears once, and empty fields and accounts that no longer exist are
 * dropped. A new report by ece about emre has no assignee and gives two users.
 */
export const peopleOf = (world: World, reports: readonly Report[]): User[] =>
  [...new Set(reports.flatMap(namedIn))].flatMap((id) => (id && world.accounts.has(id) ? userView(world, id) : []))

/**
 * The reporter is among the users, so a view may go only to people whom `mayRead` lets through.
 */
export const reportView = (world: World, report: Report): ReportWithUsers => ({
  ...report,
  users: Object.fromEntries(peopleOf(world, [report]).map((user) => [user.id, user])),
})

// ── Making them ─────────────────────────────────────────────────────────────────────────────────────────────────────

export interface NewReport {
  targetType: ReportTargetType
  targetId: Snowflake
  /** The person behind the target. */
  targetUserId: Snowflake | null
  /** Where it happened; conversations, communities and salons belong to none. */
  community: CommunityState | null
  /**
   * Decides the severity, and can send the report to the platform even if `community` is set.
   */
  reason: ReportReason
  details: string
  /**
   * Taken by the caller before filing, with one of the functions at the end.
   */
  snapshot: ReportSnapshot
}

/** The record of a new report, which belongs to no list yet. */
export function draftReport(world: World, reporterId: Snowflake, given: NewReport, at = world.now()): Report {
  // `community` is taken out so that only its id gets into the record and not the whole state.
  // SPAM in a community gives that community's id and a low severity; CHILD_SAFETY gives null and
  // critical.
  const { community, reason, ...fields } = given
  return {
    id: world.newId(at),
    communityId: community && !isPlatformOnlyReason(reason) ? community.id : null,
    reporterId,
    ...fields,
    reason,
    severity: SEVERITIES[reason],
    status: 'OPEN',
    assigneeId: null,
    resolution: null,
    resolvedAt: null,
    createdAt: world.iso(at),
  }
}

/** Puts a report into the right queue, unless the reporter's earlier one of the same thing still waits there. */
export function fileReport(platform: Platform, reporterId: Snowflake, given: NewReport): ReportReceipt {
  const { world } = platform
  // Drafted before the search for an earlier report, because both the readers and the final queue
  // depend on the whole record.
  const report = draftReport(world, reporterId, given)
  // Nobody decides about themselves: reports about a community's only moderator go to the platform's team.
  if (readersOf(world, report).length === 0) report.communityId = null
  const queue = report.communityId ? 'community' : 'platform'

  // Closed reports are included, since they count towards the hourly limit. The map keeps the
  // order of filing, so the oldest comes first.
  const own = [...world.reports.values()].filter((one) => one.reporterId === reporterId)
  // The reason is not compared: the same target reported for something else is still the same
  // report, as long as it goes to the same queue. The same person reported once in a community and
  // once to the platform makes two.
  const earlier = own.find(
    (one) =>
      isOpenReport(one) &&
      one.targetType === report.targetType &&
      one.targetId === report.targetId &&
      one.communityId === report.communityId,
  )
  // The reason and details of the repeated report are dropped. Returning before the limit is
  // checked means that a repeat is never refused as too fast.
  if (earlier) return { id: earlier.id, existing: true, queue }

  const recent = own.filter(({ createdAt }) => Date.parse(createdAt) > platform.now() - HOUR_MS)
  if (recent.length >= REPORTS_PER_HOUR) {
    // The wait lasts until the oldest report of the hour no longer counts. If it was filed 50
    // minutes ago, that is 10 minutes, or 600 seconds.
    throw tooFast((Date.parse(recent[0]!.createdAt) + HOUR_MS - platform.now()) / 1000)
  }
  world.reports.set(report.id, report)
  tellReaders(platform, report, 'REPORT_CREATE')
  return { id: report.id, existing: false, queue }
}

export function tellReaders(platform: Platform, report: Report, event: 'REPORT_CREATE' | 'REPORT_UPDATE') {
  // The readers are worked out anew for each event, so somebody who has lost their rights since
  // the last one gets nothing more.
  platform.gateway.send(readersOf(platform.world, report), event, reportView(platform.world, report))
}

/** Writes a change down and tells everybody whom it concerns: the other readers, and the reporter of a decision. */
export function changeReport(platform: Platform, report: Report, actorId: Snowflake, change: Partial<Report>) {
  const { world } = platform
  // A copy is needed because the report is changed in place; the comparisons of status below would
  // otherwise find no difference.
  const before = { ...report }
  Object.assign(report, change)
  // An open report has no resolution, so reopening clears it, as does any change that leaves the
  // report open. `resolvedAt` is set only on the step from open to closed; going from one decision
  // to another keeps the first time.
  if (isOpenReport(report)) Object.assign(report, { resolution: null, resolvedAt: null })
  else if (isOpenReport(before)) report.resolvedAt = world.iso()
  tellReaders(platform, report, 'REPORT_UPDATE')

  const community = report.communityId ? world.communities.get(report.communityId) : undefined
  // Only a change of status is logged, not a new assignee alone, and reports for the platform have
  // no community log to go to.
  if (community && report.status !== before.status) {
    platform.log(community, actorId, 'REPORT_UPDATE', report.id, { reason: report.resolution })
  }
  // The reporter hears of a decision and not of a claim or a reopening. A report that is reopened
  // and decided again notifies them once more.
  if (isOpenReport(before) && !isOpenReport(report)) {
    platform.notify(report.reporterId, {
      type: 'REPORT_RESOLVED',
      tab: 'system',
      community: community && communityBrief(community),
    })
  }
}

// ── What was there at that moment ───────────────────────────────────────────────────────────────────────────────────

const portraitOf = ({ id, displayName, username, avatarUrl }: User) => ({ id, displayName, username, avatarUrl })

/**
 * Copies values instead of keeping the message, so that later edits and deletions do not reach the
 * report.
 */
export function messageSnapshot(world: World, message: MessageState): ReportSnapshot {
  const { channelId, content, createdAt, editedAt, authorId, webhookId, authorName, authorAvatar } = message
  // A thread or a channel gives its name; for a place that is neither, the name is null.
  const place = world.threads.get(channelId) ?? world.channels.get(channelId)
  // Attachments that no longer exist are left out.
  const attachments = message.attachmentIds.flatMap((id) => {
    const attachment = world.attachments.get(id)
    return attachment ? [attachmentView(attachment)] : []
  })
  // Of the embeds only the number is kept. A message without an author gets an id that begins with
  // `webhook:`, so it cannot be mistaken for a user's id, and the message's own id fills in where
  // the webhook's is missing.
  return {
    message: {
      channelId,
      channelName: place?.name ?? null,
      content,
      createdAt,
      editedAt,
      attachments: attachments.map(({ id, filename, contentType, url }) => ({ id, filename, contentType, url })),
      embeds: message.embeds.length,
    },
    author: authorId
      ? portraitOf(userView(world, authorId))
      : {
          id: `webhook:${webhookId ?? message.id}`,
          displayName: authorName ?? '',
          username: '',
          avatarUrl: authorAvatar ?? null,
        },
  }
}

/**
 * For an unknown account the bio is null and `createdAt` empty. The `member` key is missing
 * altogether if there is no community or the person is not in it, and the role ids are copied so
 * that later changes of roles leave the snapshot alone.
 */
export function userSnapshot(world: World, userId: Snowflake, community: CommunityState | null): ReportSnapshot {
  const { bio = null, createdAt = '' } = world.accounts.get(userId)?.user ?? {}
  const member = community?.members.get(userId)
  return {
    user: { ...portraitOf(userView(world, userId)), bio, createdAt },
    ...(member && {
      member: { nickname: member.nickname, joinedAt: member.joinedAt, roleIds: [...member.roleIds] },
    }),
  }
}

export function communitySnapshot({ id, name, description, ownerId, members, crowd }: CommunityState): ReportSnapshot {
  // The size is a sum: 12 people in `members` and a `crowd.members` of 300 give 312.
  return { community: { id, name, memberCount: members.size + crowd.members, description, ownerId } }
}

export function salonSnapshot(world: World, salon: SalonState): ReportSnapshot {
  const { title, name, sourceType, sourceRef, communityId, channelId, ownerId, members } = salon
  // `sourceRef` is kept only for a YouTube source, and left out for others such as a shared
  // screen. Names and the member count are copied as they are now, so the report stays readable
  // after the salon has ended.
  return {
    cinema: {
      title,
      name,
      sourceType,
      youtubeId: sourceType === 'youtube' ? sourceRef : null,
      communityName: (communityId && world.communities.get(communityId)?.name) || null,
      channelName: world.channels.get(channelId)?.name ?? null,
      owner: { displayName: userView(world, ownerId).displayName },
      memberCount: members.size,
    },
  }
}
