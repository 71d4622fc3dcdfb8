/** What the staff see first: how the platform is, what waits for them, and what has happened lately. */
import { DAY_MS, WEEK_MS } from '@kelva/contract/durations'
import { isOpenReport, type Report } from '@kelva/contract/moderation'
import type { StaffRangeDays } from '@kelva/contract/staff/choices'
import type { StaffOverview, SystemHealth } from '@kelva/contract/staff/overview'
import { hasStaffPermission, type StaffPermission } from '@kelva/contract/staff/roles'
import type { Platform } from '../platform'
import type { Account, World } from '../state'
import { crowdOnline } from './crowdLife'
import { dueAt, privacyRequests } from './privacy'
import { releasesView } from './releases'
import { statisticsOf } from './statistics'
import { userStateOf } from './userState'

/**
 * Puts together the staff's first page from the world in memory. `staffOverview` takes the time
 * once, gets the numbers from `statisticsOf` and adds the live counts, the open reports and those
 * lists that the viewer's role allows. Many numbers are sums of two sources: accounts and messages
 * that really exist here, and a crowd that exists only as counts. Nothing is stored, so each call
 * works everything out anew.
 */
const LIST_LENGTH = 6
const SOON_MS = WEEK_MS
/**
 * A desktop sign-in that has been quiet for longer no longer counts as a session.
 */
const DESKTOP_SESSION_MS = 30 * DAY_MS
/** The app versions of the crowd, whose people exist as a number only. */
const CROWD_APPS = { '0.1.0': 1846, '0.0.9': 512, '0.0.8': 74, unknown: 31 }

/** The local platform as it is: one process that keeps everything in its memory and does its work at once. */
export function systemHealth(platform: Platform, viewer: Account): SystemHealth {
  const { latestVersion, effectiveMinVersion } = releasesView(platform, viewer)
  // Also serves as the time of the last rollup, because the figures are worked out on request and
  // are as fresh as the answer.
  const generatedAt = platform.world.iso()
  return {
    generatedAt,
    api: {
      release: null,
      environment: 'local',
      node: process.version,
      uptimeSec: Math.floor(process.uptime()),
      gatewaySessions: peopleOnline(platform),
      modes: { database: 'memory', cache: 'memory', files: 'memory', mail: 'console', jobs: 'inline' },
    },
    database: { ok: true, latencyMs: null, sizeBytes: null, migrations: 0, latestMigration: null },
    kv: { ok: true, latencyMs: null },
    worker: { healthy: true, lastRollupAt: generatedAt },
    voice: { enabled: platform.world.staff.setting('features').voice, available: true },
    push: false,
    errorTracking: false,
    desktop: { latestVersion, minVersion: effectiveMinVersion },
    backups: { local: null, offsite: null },
    queues: null,
  }
}

/**
 * `isOnline` is taken off the platform and passed on bare, so it must work without `this`.
 */
const peopleOnline = ({ world, isOnline }: Platform) =>
  [...world.accounts.keys()].filter(isOnline).length + crowdOnline(world)

/** Reports that no community's own moderators handle, oldest first. */
const platformReports = (world: World): Report[] =>
  [...world.reports.values()].filter((report) => isOpenReport(report) && !report.communityId)

/**
 * Asks for nothing but a status, so contact messages and feedback can share it.
 */
const countNew = (messages: ReadonlyMap<string, { status: string }>) =>
  [...messages.values()].filter(({ status }) => status === 'NEW').length

function privacyDueSoon(world: World): number {
  const soon = world.now() + SOON_MS
  const open = privacyRequests(world, 'open').filter((request) => dueAt(request) <= soon)
  // The filter has no lower limit, so it catches overdue requests too. They are taken off because
  // `liveCounts` shows them separately: five due by then, two of them overdue, leaves three. This
  // needs overdue requests to be among the open ones.
  return open.length - privacyRequests(world, 'overdue').length
}

function liveCounts(platform: Platform): StaffOverview['live'] {
  const { world } = platform
  const accounts = [...world.accounts.values()]
  return {
    online: peopleOnline(platform),
    openReports: platformReports(world).length,
    pendingApprovals: [...world.staff.approvals.values()].filter(({ status }) => status === 'PENDING').length,
    overduePrivacyRequests: privacyRequests(world, 'overdue').length,
    newContact: countNew(world.staff.contact),
    newFeedback: countNew(world.staff.feedback),
    suspendedUsers: accounts.filter((account) => userStateOf(account, platform.now()) === 'suspended').length,
    suspendedCommunities: world.staff.suspendedCommunities.size,
  }
}

function openReports(platform: Platform) {
  const reports = platformReports(platform.world)
  // Ages are in days with fractions: 36 hours is 1.5 and falls under `week`. Exactly 1 counts as
  // `week` and exactly 7 as `older`, so no report is counted twice.
  const ages = reports.map(({ createdAt }) => (platform.now() - Date.parse(createdAt)) / DAY_MS)
  const openReportsByReason: StaffOverview['openReportsByReason'] = {}
  for (const { reason } of reports) openReportsByReason[reason] = (openReportsByReason[reason] ?? 0) + 1
  // Relies on the order of `platformReports`; without open reports it is undefined and the answer
  // null.
  const [oldest] = reports
  return {
    reportsByAge: {
      day: ages.filter((age) => age < 1).length,
      week: ages.filter((age) => age >= 1 && age < 7).length,
      older: ages.filter((age) => age >= 7).length,
    },
    openReportsByReason,
    oldestOpenReport: oldest ? { id: oldest.id, createdAt: oldest.createdAt, reason: oldest.reason } : null,
  }
}

/** Which versions people have, the most common one first. */
function desktopVersions(platform: Platform): StaffOverview['desktopVersions'] {
  // A new Map for each call, so counting sign-ins does not change `CROWD_APPS`.
  const sessions = new Map<string, number>(Object.entries(CROWD_APPS))
  for (const signIn of platform.signIns.values()) {
    if (!signIn.platform.startsWith('desktop') || platform.now() - signIn.lastActiveAt > DESKTOP_SESSION_MS) continue
    // Sign-ins do not say which version they come from.
    sessions.set('unknown', (sessions.get('unknown') ?? 0) + 1)
  }
  return [...sessions].map(([version, count]) => ({ version, sessions: count })).sort((a, b) => b.sessions - a.sessions)
}

function topCommunities(world: World, range: number, now: number, crowdMessages: number) {
  const communities = [...world.communities.values()]
  // The `|| 1` avoids a division by zero when no community has a crowd.
  const crowd = communities.reduce((sum, { crowd: { members } }) => sum + members, 0) || 1
  // Both times are ISO texts in UTC, so comparing them as text compares the moments.
  const since = new Date(now - range * DAY_MS).toISOString()
  const written = new Map<string | null, number>()
  for (const { communityId, createdAt } of [...world.messages.values()].flat()) {
    // Messages outside a community are left out.
    if (communityId && createdAt > since) written.set(communityId, (written.get(communityId) ?? 0) + 1)
  }
  // Each community gets crowd messages by its share of the crowd: of 1,000 messages, one with 300
  // of 1,200 members gets 250. Shares are rounded one by one, so their sum can differ slightly
  // from the total. Communities without messages drop out, so the list may be shorter than
  // `LIST_LENGTH`.
  return communities
    .map(({ id, name, iconUrl, iconArt, members, crowd: { members: more } }) => ({
      id,
      name,
      iconUrl,
      iconArt,
      memberCount: members.size + more,
      messages: (written.get(id) ?? 0) + Math.round((crowdMessages * more) / crowd),
    }))
    .filter(({ messages }) => messages > 0)
    .sort((a, b) => b.messages - a.messages)
    .slice(0, LIST_LENGTH)
}

/**
 * An account without a creation time counts as created now and comes to the top.
 */
const newestUsers = (platform: Platform) =>
  [...platform.world.accounts.values()]
    .map((account) => ({
      user: platform.staff.person(account.user.id)!,
      state: userStateOf(account, platform.now()),
      createdAt: account.user.createdAt ?? platform.world.iso(),
    }))
    .sort((a, b) => b.createdAt.localeCompare(a.createdAt))
    .slice(0, LIST_LENGTH)

/**
 * `slice` copies the end of the log, so `reverse` does not turn the log itself round. Of ten
 * entries it gives the tenth down to the fifth.
 */
const recentAudit = ({ world, staff }: Platform) =>
  world.staff.audit
    .slice(-LIST_LENGTH)
    .reverse()
    .map(({ seq, action, target, actorId, createdAt }) => ({
      id: String(seq),
      action,
      targetLabel: target?.label,
      actor: staff.person(actorId),
      createdAt,
    }))

/** Lists of a section are only for those who may open it. */
export function staffOverview(platform: Platform, viewer: Account, range: StaffRangeDays): StaffOverview {
  const { world } = platform
  // One moment for both the statistics and the communities, so that their ranges end together.
  const now = platform.now()
  const may = (permission: StaffPermission) => hasStaffPermission(viewer.user.staffRole, permission)
  const { series, kpis, crowdMessages } = statisticsOf(world, range, now)
  // A list the viewer may not see is null and is not even worked out. The counts, the series and
  // the open reports go to whoever gets this far.
  return {
    range,
    rolledUpAt: world.iso(),
    activitySince: series[0]!.day,
    health: may('system.view') ? systemHealth(platform, viewer) : null,
    live: liveCounts(platform),
    kpis,
    series,
    ...openReports(platform),
    privacyDueSoon: privacyDueSoon(world),
    desktopVersions: desktopVersions(platform),
    topCommunities: may('communities.view') ? topCommunities(world, range, now, crowdMessages) : null,
    newestUsers: may('users.view') ? newestUsers(platform) : null,
    recentAudit: may('audit.view') ? recentAudit(platform) : null,
  }
}
