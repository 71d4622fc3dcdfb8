/** What earns ZEL, how much and how often. */
import type { EarningCap, EarnRule, EarnRuleCode } from '@kelva/contract/market'
import type { Snowflake } from '@kelva/contract/records'
import type { World } from '../state'
import { periodStart } from './calendar'
import type { Wallet } from './wallet'

export interface RuleState extends Pick<EarnRule, 'amount' | 'period' | 'maxPerPeriod' | 'config'> {
  /** Counts toward what one can earn in a day and a week. */
  isRoutine?: boolean
  /** ZEL that one period brings at most; without it, the amount for each of its times. */
  maxAmountPerPeriod?: number | null
  isOff?: boolean
  /** Absent while nobody has changed it. */
  updated?: { by: Snowflake; at: number }
}

/** As they are until the staff change them. */
export const EARN_RULES: Readonly<Record<EarnRuleCode, RuleState>> = {
  voice_active_daily: { amount: 10, period: 'DAY', maxPerPeriod: 1, config: { minutes: 30 }, isRoutine: true },
  voice_active_hour_bonus: {
    amount: 10,
    period: 'DAY',
    maxPerPeriod: 1,
    config: { minutes: 60, minTrustedMinutes: 1 },
    isRoutine: true,
  },
  streak_7: { amount: 50, period: 'WEEK', maxPerPeriod: 1, config: { days: 7 }, isRoutine: true },
  message_appreciated: {
    amount: 5,
    period: 'DAY',
    maxPerPeriod: 3,
    config: { reactors: 3, reactorAccountAgeDays: 0, reactorMemberDays: 0, minCommunityMembers: 2 },
    isRoutine: true,
  },
  invite_activated: {
    amount: 100,
    period: 'MONTH',
    maxPerPeriod: 5,
    config: { activeDays: 3, windowDays: 7, clawbackDays: 30 },
  },
  event_hosted: {
    amount: 60,
    period: 'WEEK',
    maxPerPeriod: 2,
    config: { participants: 5, minutes: 20, participantAccountAgeDays: 0 },
  },
  community_milestone_50: {
    amount: 250,
    period: 'ONCE_PER_ENTITY',
    maxPerPeriod: 1,
    config: { members: 50, holdDays: 0 },
  },
  community_milestone_250: {
    amount: 750,
    period: 'ONCE_PER_ENTITY',
    maxPerPeriod: 1,
    config: { members: 250, holdDays: 7 },
  },
  community_milestone_1000: {
    amount: 2000,
    period: 'ONCE_PER_ENTITY',
    maxPerPeriod: 1,
    config: { members: 1000, holdDays: 7 },
  },
  quest_completed: { amount: 50, period: 'ONCE_PER_ENTITY', maxPerPeriod: 1, config: {} },
  arena_rating_completed: { amount: 5, period: 'DAY', maxPerPeriod: 3, config: {} },
  arena_good_teammate_weekly: {
    amount: 40,
    period: 'WEEK',
    maxPerPeriod: 1,
    config: { ratings: 5, sessions: 3, yesPercent: 80 },
  },
  arena_squad_formed: {
    amount: 80,
    period: 'MONTH',
    maxPerPeriod: 1,
    config: { minutes: 30, days: 3, windowDays: 7 },
  },
}

const earnedSince = ({ entries }: Wallet, since: number) =>
  entries.filter(({ type, createdAt }) => type === 'EARN' && Date.parse(createdAt) >= since)

/** How often a rule has paid somebody in its current period, and how much. */
export function earnedBy({ economy, now }: World, code: EarnRuleCode, wallet: Wallet) {
  const paid = earnedSince(wallet, periodStart(economy.rules[code].period, now())).filter(
    ({ ruleCode }) => ruleCode === code,
  )
  return { times: paid.length, amount: paid.reduce((sum, one) => sum + one.amount + one.pendingAmount, 0) }
}

/** The rule's numbers. For how long rewards for invites are held is a setting of its own. */
export function configOf({ economy, staff }: World, code: EarnRuleCode): RuleState['config'] {
  const { config } = economy.rules[code]
  return code === 'invite_activated' ? { ...config, holdDays: staff.setting('economy').inviteHoldDays } : config
}

export function capsOf({ economy, staff, now }: World, wallet: Wallet): Record<'daily' | 'weekly', EarningCap> {
  const { userDailyCap, userWeeklyCap } = staff.setting('economy')
  const routine = (since: number) =>
    earnedSince(wallet, since)
      .filter(({ ruleCode }) => ruleCode && economy.rules[ruleCode].isRoutine)
      .reduce((total, { amount }) => total + amount, 0)
  return {
    daily: { used: routine(periodStart('DAY', now())), cap: userDailyCap },
    weekly: { used: routine(periodStart('WEEK', now())), cap: userWeeklyCap },
  }
}
