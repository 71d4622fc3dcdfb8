/** What the economy comes to, in numbers for the staff. */

import { DAY_MS, HOUR_MS } from '@kelva/contract/durations'
import type { LocaleCode, Snowflake } from '@kelva/contract/records'
import type { EconomyOverview, RewardRule, StaffLedgerEntry, StaffWallet } from '@kelva/contract/staff/economy'
import type { Platform } from '../platform'
import { dayOf, periodStart } from './calendar'
import { openFlagsOf, riskOf } from './risk'
import type { Award } from './state'

/**
 * Computes the staff's figures afresh from the world's state at each call, without storing
 * results. One view sums up the whole economy, one lists the reward rules with their settings, and
 * one shows a single person's wallet, risk and invitations. Sums over rewards come from the list
 * of awards, while balances and spending come from the wallets, so the two sides are added up
 * separately.
 */
const DAYS_SHOWN = 30

const total = <Item>(items: readonly Item[], amount: (item: Item) => number) =>
  items.reduce((sum, item) => sum + amount(item), 0)
/**
 * Without awards both sums are 0, so a day on which nothing was earned still gets its place among
 * the days.
 */
const totals = (awards: readonly Award[]) => ({
  demand: total(awards, ({ demand }) => demand),
  granted: total(awards, ({ granted }) => granted),
})

/**
 * Mixes two spans: `distributed`, `demand`, `spent` and `expired` count from the start of the
 * month, while `circulating` and `pending` are what the wallets hold now.
 */
export function economyOverview({ world, economy }: Platform, locale: LocaleCode): EconomyOverview {
  const { awards, purses, riskFlags, rewardPercent } = world.economy
  const { mode, zelReferenceValueKurus, monthlyRewardBudgetTry, multiplierCeilingPercent } =
    world.staff.setting('economy')
  const now = world.now()
  const monthStart = periodStart('MONTH', now)
  const thisMonth = awards.filter(({ at }) => at >= monthStart)
  const { demand, granted: distributed } = totals(thisMonth)
  const wallets = [...purses.values()].map(({ wallet }) => wallet)
  // Wallet entries carry their time as text and awards as a number, hence the parsing here and not
  // above.
  const entries = wallets
    .flatMap((wallet) => wallet.entries)
    .filter(({ createdAt }) => Date.parse(createdAt) >= monthStart)
  // Turns the sign round: entries of -40 and -60 come out as 100.
  const gone = (wanted: string) =>
    -total(
      entries.filter(({ type }) => type === wanted),
      ({ amount }) => amount,
    )
  // Also the base of the liability: 2,000 ZEL at a reference value of 10 kuruş make 20,000 kuruş.
  const circulating = total(wallets, ({ balance }) => balance)
  return {
    mode,
    month: new Date(now).toLocaleDateString(locale, {
      month: 'long',
      year: 'numeric',
      timeZone: 'Europe/Istanbul',
    }),
    ...{ distributed, demand, circulating },
    spent: gone('SPEND'),
    expired: gone('EXPIRE'),
    pending: total(wallets, ({ pending }) => pending),
    liabilityKurus: circulating * zelReferenceValueKurus,
    referenceValueKurus: zelReferenceValueKurus,
    budgetTry: monthlyRewardBudgetTry,
    monthCostKurus: distributed * zelReferenceValueKurus,
    multiplier: {
      effectivePercent: economy.earning.percent,
      computedPercent: rewardPercent,
      ceilingPercent: multiplierCeilingPercent,
      at: world.iso(now - (now % HOUR_MS)),
    },
    wallets: wallets.length,
    openRiskFlags: [...riskFlags.values()].filter(({ resolved }) => !resolved).length,
    days: Array.from({ length: DAYS_SHOWN }, (_, index) => {
      // Oldest day first: index 0 lies 29 days back, and index 29 is today.
      const day = dayOf(now - (DAYS_SHOWN - 1 - index) * DAY_MS)
      return { day, ...totals(awards.filter(({ at }) => dayOf(at) === day)) }
    }),
    byRule: [...new Set(thisMonth.map(({ ruleCode }) => ruleCode))].map((ruleCode) => {
      // Only rules with at least one award this month get here, so `own` is never empty.
      const own = thisMonth.filter((award) => award.ruleCode === ruleCode)
      return { ruleCode, awards: own.length, ...totals(own) }
    }),
  }
}

/**
 * `updatedBy` and `updatedAt` are left out altogether for a rule that carries no `updated` record.
 */
export const rulesView = ({ world, staff }: Platform): RewardRule[] =>
  Object.entries(world.economy.rules).map(([code, rule]) => {
    const { amount, period, maxPerPeriod, maxAmountPerPeriod = null, config, isRoutine = false, isOff = false } = rule
    return {
      ...{ code, amount, period, maxPerPeriod, maxAmountPerPeriod, config, routine: isRoutine, enabled: !isOff },
      ...(rule.updated && { updatedBy: staff.person(rule.updated.by), updatedAt: world.iso(rule.updated.at) }),
    }
  })

export function staffWalletView({ world }: Platform, userId: Snowflake): StaffWallet {
  const { wallet, voiceMinutes } = world.economy.purseOf(userId)
  const { activeDays: needed = 0, windowDays = 0 } = world.economy.rules.invite_activated.config
  // Gives one outcome for each newcomer this person invited; the empty array drops those invited
  // by others.
  const invited = [...world.economy.newcomers].flatMap(([id, newcomer]) => {
    const since = Date.parse(world.accounts.get(id)?.user.createdAt ?? '')
    if (newcomer.inviterId !== userId) return []
    // Asked before the window, so a newcomer with enough active days stays `rewarded` after the
    // window has closed.
    if (newcomer.activeDays.size >= needed) return ['rewarded']
    // With a window of 30 days, an account 12 days old is still `pending`, and one of 31 days is
    // `rejected`. `Invitations` uses the same limit to stop counting days.
    return [world.now() - since < windowDays * DAY_MS ? 'pending' : 'rejected']
  })
  const count = (outcome: string) => invited.filter((one) => one === outcome).length
  return {
    balance: wallet.balance,
    pending: wallet.pending,
    lots: wallet.ends.map((expiresAt) => ({ expiresAt: world.iso(expiresAt) })),
    voiceDays: [...voiceMinutes].map(([day, activeMinutes]) => ({ day, activeMinutes })).reverse(),
    openRiskFlags: openFlagsOf(world, userId).length,
    risk: riskOf(world, userId),
    referrals: { pending: count('pending'), rewarded: count('rewarded'), rejected: count('rejected') },
    entries: wallet.entries
      .map(
        ({ takenBack, ...entry }): StaffLedgerEntry => ({
          ...entry,
          metadata: takenBack ? { entryId: takenBack } : {},
        }),
      )
      .reverse(),
  }
}
