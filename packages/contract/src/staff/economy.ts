/** ZEL as the staff look after it: what it costs, what earns it, and who may be cheating. Amounts are ZEL unless named. */

import type { EarnRule, LedgerEntry } from '../market'
import type { IsoTime, Snowflake } from '../records'
import type { StaffPerson } from './governance'
import type { EconomyMode } from './settings'

export interface EconomyOverview {
  mode: EconomyMode
  month: string
  /** For this month, like the next three. */
  distributed: number
  /** What the rules asked for, before the budget cut it down. */
  demand: number
  spent: number
  expired: number
  circulating: number
  /** Held, and not yet to be spent. */
  pending: number
  liabilityKurus: number
  referenceValueKurus: number
  /** In whole lira; 0 where none is set. */
  budgetTry: number
  monthCostKurus: number
  /** Rules pay this share of their amounts. `at` is null until it has been worked out for the first time. */
  multiplier: { effectivePercent: number; computedPercent: number; ceilingPercent: number; at: IsoTime | null }
  wallets: number
  openRiskFlags: number
  /** Oldest first; `day` as `2026-10-23`. */
  days: { day: string; demand: number; granted: number }[]
  byRule: { ruleCode: string; awards: number; demand: number; granted: number }[]
}

export interface RiskFlag {
  id: Snowflake
  severity: 'LOW' | 'MEDIUM' | 'HIGH'
  kind: string
  createdAt: IsoTime
  user?: StaffPerson | null
  /** Null while it is open. */
  resolvedAt: IsoTime | null
  resolvedBy?: { displayName: string } | null
  resolution?: string | null
}

export interface RewardRule extends Pick<EarnRule, 'period' | 'amount' | 'maxPerPeriod' | 'maxAmountPerPeriod'> {
  code: string
  /** Counts toward what one person can earn in a day and a week. */
  routine: boolean
  enabled: boolean
  config: Record<string, number>
  /** Absent while nobody has changed it. */
  updatedBy?: { displayName: string } | null
  updatedAt?: IsoTime
}

export interface StaffLedgerEntry extends Omit<LedgerEntry, 'ruleCode'> {
  ruleCode: string | null
  /** Why one of the staff did it. */
  reason: string | null
  balanceAfter: number
  /** For a `CLAWBACK`, the earning that it took back. */
  metadata: { entryId?: Snowflake }
}

export interface StaffWallet {
  /** Below zero where more was taken back than there was. */
  balance: number
  pending: number
  /** What expires first comes first. */
  lots: { expiresAt: IsoTime }[]
  voiceDays: { day: string; activeMinutes: number }[]
  openRiskFlags: number
  /** Each factor adds its points to the score, which ends at 100. */
  risk: { score: number; factors: Record<string, number> } | null
  referrals: { pending: number; rewarded: number; rejected: number }
  /** Newest first. */
  entries: StaffLedgerEntry[]
}
