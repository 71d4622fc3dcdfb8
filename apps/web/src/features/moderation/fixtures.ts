/** Sample records for tests. */
import type { ModerationCase, ModerationUserRecord, Report, ReportPage } from '@kelva/contract/moderation'
import { userOf } from '../../core/realtime/fixtures'

/**
 * The one instant given to every time field filled here, so that expected values do not depend on
 * the clock.
 */
const AT = '2026-06-01T12:00:00.000Z'

/**
 * `more` is spread last, so a given field replaces its default. The merge is shallow: a passed
 * `snapshot` replaces the empty one as a whole.
 */
export const report = (id: string, more: Partial<Report> = {}): Report => ({
  id,
  communityId: '1',
  reporterId: '2',
  targetType: 'MESSAGE',
  targetId: '70',
  targetUserId: '3',
  reason: 'SPAM',
  details: '',
  severity: 'low',
  status: 'OPEN',
  assigneeId: null,
  resolution: null,
  resolvedAt: null,
  snapshot: {},
  createdAt: AT,
  ...more,
})

/**
 * The reports differ only in their ids. `users` stays empty, so a name has to come from elsewhere.
 */
export const reportPage = (ids: string[], next: string | null = null): ReportPage => ({
  reports: ids.map((id) => report(id)),
  users: [],
  next,
})

export const moderationCase = (id: string, more: Partial<ModerationCase> = {}): ModerationCase => ({
  id,
  communityId: '1',
  targetUserId: '3',
  type: 'WARN',
  reason: '',
  moderatorId: '4',
  reportIds: [],
  createdAt: AT,
  ...more,
})

/**
 * Nested parts such as `counts` and `member` are replaced whole, so an override must give all
 * their fields.
 */
export const userRecord = (id: string, more: Partial<ModerationUserRecord> = {}): ModerationUserRecord => ({
  user: userOf(id),
  member: { nickname: null, roleIds: [], joinedAt: AT, timeoutUntil: null },
  ban: null,
  accountCreatedAt: AT,
  openReports: 0,
  counts: { warnings: 0, timeouts: 0, kicks: 0, bans: 0, notes: 0, messageDeletes: 0 },
  cases: [],
  ...more,
})
