/** What the staff see of the salons, and which communities have lost theirs. */

import { SALON_TYPES, type SalonType } from '@kelva/contract/cinema'
import { DAY_MS, HOUR_MS, MINUTE_MS, WEEK_MS } from '@kelva/contract/durations'
import { isOpenReport, type Report } from '@kelva/contract/moderation'
import type { Snowflake } from '@kelva/contract/records'
import type { CinemaOverview } from '@kelva/contract/staff/cinema'
import type { Platform } from '../platform'
import type { Account, SalonState, World } from '../state'
import { anyCommunity } from './communities'
import { communityTarget } from './suspensions'

const RETURN_MS = WEEK_MS
/** This many upheld reports within this time close a community's salons. */
const UPHELD_MAX = 3
const UPHELD_MS = 30 * DAY_MS

// ── The figures ─────────────────────────────────────────────────────────────────────────────────────────────────────

const sum = (values: readonly number[]) => values.reduce((total, value) => total + value, 0)
/**
 * An empty list gives null, since dividing by its length would give NaN. Results are whole
 * numbers: 1 and 2 average to 2.
 */
const average = (values: readonly number[]) => (values.length ? Math.round(sum(values) / values.length) : null)
const share = (part: number, whole: number) => (whole ? part / whole : null)

/**
 * Types whose measure is null are left out, but a 0 is kept. Without any salons, the counts by
 * type therefore list each type with 0, while the durations by type are an empty object.
 */
function perType(salons: readonly SalonState[], measure: (salons: SalonState[]) => number | null) {
  const entries = SALON_TYPES.map((type) => [type, measure(salons.filter((salon) => salon.type === type))])
  return Object.fromEntries(entries.filter(([, value]) => value !== null)) as Partial<Record<SalonType, number>>
}

/**
 * Salons that are still running have no duration yet and are skipped. openedAt is a number of
 * milliseconds while endedAt is a time string, hence the parsing on one side only.
 */
const minutesOf = (salons: readonly SalonState[]) =>
  average(salons.flatMap(({ openedAt, endedAt }) => (endedAt ? (Date.parse(endedAt) - openedAt) / MINUTE_MS : [])))

/**
 * The share of channels whose duo salon was followed by another within RETURN_MS. If one channel
 * opens on days 0, 5 and 20 and another only once, the gap of 5 days marks the first as returning,
 * and the result is 1 / 2 = 0.5.
 */
function returningPairs(salons: readonly SalonState[]): number | null {
  // Each opening is compared with the one before it, so the order matters. filter has made a new
  // array, so sorting leaves the caller's list as it was.
  const duos = salons.filter(({ type }) => type === 'duo').sort((a, b) => a.openedAt - b.openedAt)
  const returned = new Set<Snowflake>()
  const lastOpened = new Map<Snowflake, number>()
  for (const { channelId, openedAt } of duos) {
    // A first opening is compared with minus infinity, which makes the gap infinite and never a
    // return.
    if (openedAt - (lastOpened.get(channelId) ?? Number.NEGATIVE_INFINITY) <= RETURN_MS) returned.add(channelId)
    lastOpened.set(channelId, openedAt)
  }
  return share(returned.size, lastOpened.size)
}

export function cinemaOverview(world: World, days: number): CinemaOverview {
  const since = world.now() - days * DAY_MS
  const all = [...world.salons.values()]
  // The window goes by the opening time. The number of open salons is taken from the full list
  // instead, so one that opened earlier and still runs is counted there.
  const salons = all.filter(({ openedAt }) => openedAt >= since)
  // Sorted ascending because the 95th percentile is picked by position: of 10 values, ceil(9.5) -
  // 1 = 9 takes the last. Without values the index is -1, which ends up as null.
  const drifts = salons.flatMap(({ figures }) => [...figures.driftMs.values()]).sort((a, b) => a - b)
  // A salon counts for as long as its longest viewer watched, not for the sum of its viewers: 40
  // and 90 minutes make 1.5 hours. The 0 covers a salon nobody watched, where Math.max without
  // arguments would give minus infinity.
  const hours = sum(salons.map(({ watchedMs }) => Math.max(0, ...watchedMs.values()))) / HOUR_MS
  const showings = salons.filter(({ type }) => type === 'community')
  // Adds up one figure over the salons of the window, or over the showings alone when they are
  // passed. The pauses per hour keep one decimal: 7 pauses in 3 hours give round(70 / 3) / 10 =
  // 2.3.
  const figures = (name: 'bufferPauses' | 'beforeBreak' | 'afterBreak', of = salons) =>
    sum(of.map((one) => one.figures[name]))
  const reports = [...world.reports.values()].filter(
    (report) => isCopyrightReport(report) && Date.parse(report.createdAt) >= since,
  )
  const withStatus = (status: Report['status']) => reports.filter((report) => report.status === status).length
  return {
    salons: {
      total: salons.length,
      open: all.filter(({ endedAt }) => !endedAt).length,
      byType: perType(salons, ({ length }) => length),
    },
    durationMin: { average: minutesOf(salons), byType: perType(salons, minutesOf) },
    drift: {
      averageMs: average(drifts),
      p95Ms: drifts[Math.ceil(drifts.length * 0.95) - 1] ?? null,
      sessions: drifts.length,
      over1sShare: share(drifts.filter((drift) => drift > 1000).length, drifts.length),
    },
    bufferPausesPerHour: hours ? Math.round((10 * figures('bufferPauses')) / hours) / 10 : null,
    duoReturnShare: returningPairs(salons),
    showings: {
      count: showings.length,
      averageViewers: average(showings.map(({ watchedMs }) => watchedMs.size)),
      afterBreakRetention: share(figures('afterBreak', showings), figures('beforeBreak', showings)),
    },
    copyright: {
      total: reports.length,
      open: reports.filter(isOpenReport).length,
      actioned: withStatus('ACTIONED'),
      dismissed: withStatus('DISMISSED'),
    },
    suspended: [...world.staff.salonBans].flatMap(([id, { since: from, reason, liftedAt }]) => {
      // Lifted bans remain in the map, so they have to be left out here, as do bans whose
      // community can no longer be found.
      const community = anyCommunity(world, id)
      return community && !liftedAt ? { id, name: community.name, since: from, reason } : []
    }),
  }
}

// ── The right to open salons ────────────────────────────────────────────────────────────────────────────────────────

const isCopyrightReport = ({ targetType, reason }: Report) => targetType === 'CINEMA_SALON' && reason === 'COPYRIGHT'

/**
 * A ban that was lifted is still stored, so its presence alone does not mean that salons are
 * closed.
 */
export function mayOpenSalons(world: World, communityId: Snowflake): boolean {
  const ban = world.staff.salonBans.get(communityId)
  return !ban || ban.liftedAt !== null
}

/** Takes the right to open salons from a community with too many upheld reports, until the staff give it back. */
export function judgeSalons(platform: Platform, upheld: Report) {
  const { world } = platform
  // The community is reached through the reported salon. A report whose salon is no longer in the
  // world counts for no community.
  const communityOf = ({ targetId }: Report) => world.salons.get(targetId)?.communityId
  const communityId = isCopyrightReport(upheld) && communityOf(upheld)
  const community = communityId && anyCommunity(world, communityId)
  // Stops for reports on other matters, and also when a ban is already in force, which keeps its
  // start date and avoids a second log entry.
  if (!community || !mayOpenSalons(world, communityId)) return
  const liftedAt = world.staff.salonBans.get(communityId)?.liftedAt
  // Counting starts 30 days back or at the last reinstatement, whichever is later. After a
  // reinstatement 10 days ago, a report resolved 12 days ago no longer counts.
  const since = Math.max(platform.now() - UPHELD_MS, liftedAt ? Date.parse(liftedAt) : 0)
  // The report just upheld is counted from the stored reports, so its status and resolution time
  // must be set before this runs. A missing resolvedAt parses to NaN, and the comparison then
  // leaves that report out.
  const counted = [...world.reports.values()].filter(
    (report) =>
      isCopyrightReport(report) &&
      report.status === 'ACTIONED' &&
      communityOf(report) === communityId &&
      Date.parse(report.resolvedAt ?? '') >= since,
  )
  if (counted.length < UPHELD_MAX) return
  const reason = '30 günde 3 onaylı telif şikayeti'
  // Replaces an earlier, lifted ban of the same community. From here on mayOpenSalons answers
  // false.
  world.staff.salonBans.set(communityId, { since: world.iso(), reason, liftedAt: null })
  platform.staff.log(null, 'COMMUNITY_CINEMA_SUSPEND', communityTarget(community), { reason })
  // The ban itself only stops new salons, so those of the community are ended as well.
  for (const salon of world.salons.values()) {
    if (salon.communityId === communityId) platform.cinema.end(salon, 'disabled')
  }
}

export function giveSalonsBack(platform: Platform, actor: Account, communityId: Snowflake, reason: string) {
  const ban = platform.world.staff.salonBans.get(communityId)
  const community = anyCommunity(platform.world, communityId)
  // A colleague may already have done it.
  if (!ban || ban.liftedAt || !community) return
  // Marked as lifted instead of deleted, because judgeSalons needs this date to ignore the reports
  // from before it.
  ban.liftedAt = platform.world.iso()
  platform.staff.log(actor, 'COMMUNITY_CINEMA_REINSTATE', communityTarget(community), { reason })
}
