/** How likely somebody cheats for ZEL, from what is known of the account. */

import { DAY_MS } from '@kelva/contract/durations'
import type { Snowflake } from '@kelva/contract/records'
import type { RiskFlag, StaffWallet } from '@kelva/contract/staff/economy'
import type { World } from '../state'

/**
 * Adds up points for a young account, open flags and unresolved reports, and caps the sum at 100.
 * The score is worked out from the world's state at each call, so resolving a flag or a report
 * lowers it at once. `isRisky` compares it with the staff's threshold.
 */
const SCORE_MAX = 100
const NEW_ACCOUNT_MS = 7 * DAY_MS
const FLAG_POINTS: Record<RiskFlag['severity'], number> = { LOW: 10, MEDIUM: 20, HIGH: 35 }
const REPORT_POINTS = 10
const REPORTS_MOST = 30

export const openFlagsOf = ({ economy }: World, userId: Snowflake) =>
  [...economy.riskFlags.values()].filter((flag) => flag.userId === userId && !flag.resolved)

export function riskOf(world: World, userId: Snowflake): NonNullable<StaffWallet['risk']> {
  const since = Date.parse(world.accounts.get(userId)?.user.createdAt ?? '')
  const reports = [...world.reports.values()].filter((one) => one.targetUserId === userId && !one.resolvedAt)
  // A new account with a `HIGH` and a `MEDIUM` flag and four reports gets 15 + 55 + 30 = 100; the
  // fourth report adds nothing.
  const points = {
    newAccount: world.now() - since < NEW_ACCOUNT_MS ? 15 : 0,
    flags: openFlagsOf(world, userId).reduce((sum, { severity }) => sum + FLAG_POINTS[severity], 0),
    reports: Math.min(REPORTS_MOST, reports.length * REPORT_POINTS),
  }
  // Factors without points are dropped, so the staff see only what raised the score.
  const factors = Object.fromEntries(Object.entries(points).filter(([, value]) => value > 0))
  return {
    score: Math.min(
      SCORE_MAX,
      Object.values(factors).reduce((sum, value) => sum + value, 0),
    ),
    factors,
  }
}

/** What they earn is held until the score drops, and codes for ZEL are closed to them. */
export const isRisky = (world: World, userId: Snowflake): boolean =>
  riskOf(world, userId).score >= world.staff.setting('economy').riskThreshold
