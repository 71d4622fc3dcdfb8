/** What earns ZEL, how much and how often. */
import type { EarningCap, EarnRule, EarnRuleCode } from '../../../apps/web/src/core/domain/market'
import type { EconomySettings } from '../../../apps/web/src/core/domain/staff/settings'
import { periodStart } from './calendar'
import type { Wallet } from './wallet'

type Rule = Pick<EarnRule, 'amount' | 'period' | 'maxPerPeriod' | 'config'> & {
  /** Counts toward what one can earn in a day and a week. */
  isRoutine?: boolean
}

export const EARN_RULES: Record<EarnRuleCode, Rule> = {
  voice_active_daily: { amount: 10, period: 'DAY', maxPerPeriod: 1, config: { minutes: 30 }, isRoutine: true },
  voice_active_hour_bonus: { amount: 10, period: 'DAY', maxPerPeriod: 1, config: { minutes: 60 }, isRoutine: true },
  streak_7: { amount: 50, period: 'WEEK', maxPerPeriod: 1, config: { days: 7 }, isRoutine: true },
  message_appreciated: { amount: 5, period: 'DAY', maxPerPeriod: 3, config: { reactors: 3 }, isRoutine: true },
  invite_activated: {
    amount: 100,
    period: 'MONTH',
    maxPerPeriod: 5,
    config: { activeDays: 3, windowDays: 7 },
  },
  event_hosted: { amount: 60, period: 'WEEK', maxPerPeriod: 2, config: { participants: 5, minutes: 20 } },
  community_milestone_50: { amount: 250, period: 'ONCE_PER_ENTITY', maxPerPeriod: 1, config: { members: 50 } },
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

/** How often a rule has paid in its current period. */
export const timesEarned = (wallet: Wallet, code: EarnRuleCode, now: number): number =>
  earnedSince(wallet, periodStart(EARN_RULES[code].period, now)).filter(({ ruleCode }) => ruleCode === code).length

/** The rule's numbers. For how long rewards for invites are held is a setting of its own. */
export const configOf = (code: EarnRuleCode, { inviteHoldDays }: EconomySettings): Rule['config'] =>
  code === 'invite_activated' ? { ...EARN_RULES[code].config, holdDays: inviteHoldDays } : EARN_RULES[code].config

export function capsOf(
  wallet: Wallet,
  { userDailyCap, userWeeklyCap }: EconomySettings,
  now: number,
): Record<'daily' | 'weekly', EarningCap> {
  const routine = (since: number) =>
    earnedSince(wallet, since)
      .filter(({ ruleCode }) => ruleCode && EARN_RULES[ruleCode].isRoutine)
      .reduce((total, { amount }) => total + amount, 0)
  return {
    daily: { used: routine(periodStart('DAY', now)), cap: userDailyCap },
    weekly: { used: routine(periodStart('WEEK', now)), cap: userWeeklyCap },
  }
}
