/** What the staff read of the economy, and what they change. */
import { useQuery } from '@tanstack/react-query'
import type { RiskFlagFilter } from '../../../core/domain/staff/choices'
import type { EconomyOverview, RewardRule, RiskFlag, StaffWallet } from '../../../core/domain/staff/economy'
import type { MaybeHeld, StaffPage } from '../../../core/domain/staff/governance'
import type { Snowflake } from '../../../core/records'
import { api, path } from '../../../core/server/api'
import { staffQueryKeys, useStaffPages } from '../kit'

const REFRESH_MS = 60_000

export const useEconomyOverview = () =>
  useQuery({
    queryKey: staffQueryKeys.economy,
    queryFn: ({ signal }) => api.get<EconomyOverview>('/staff/economy/overview', { signal }),
    refetchInterval: REFRESH_MS,
  })

export const useRiskFlags = (filter: RiskFlagFilter) =>
  useStaffPages<StaffPage<RiskFlag>>({
    queryKey: staffQueryKeys.risk(filter),
    path: '/staff/economy/risk',
    query: { filter },
    list: 'flags',
  })

const readRules = (signal?: AbortSignal) => api.get<{ rules: RewardRule[] }>('/staff/economy/rules', { signal })

export const useEconomyRules = () =>
  useQuery({ queryKey: staffQueryKeys.economyRules, queryFn: ({ signal }) => readRules(signal) })

export const useStaffWallet = (userId: Snowflake) =>
  useQuery({
    queryKey: staffQueryKeys.wallet(userId),
    queryFn: ({ signal }) => api.get<StaffWallet>(path`/staff/economy/wallets/${userId}`, { signal }),
  })

export const resolveRiskFlag = (id: Snowflake, resolution: string) =>
  api.post(path`/staff/economy/risk/${id}/resolve`, { resolution })

/** What the staff can set of every rule; each has numbers of its own besides. */
export type RuleLimits = Pick<RewardRule, 'amount' | 'maxPerPeriod' | 'maxAmountPerPeriod' | 'enabled'>

export const limitsOf = ({ amount, maxPerPeriod, maxAmountPerPeriod, enabled }: RewardRule): RuleLimits => ({
  amount,
  maxPerPeriod,
  maxAmountPerPeriod,
  enabled,
})

/** The request carries the whole rule. What the person has not touched goes as a colleague may have left it meanwhile. */
export async function saveRule(
  rule: RewardRule,
  limits: Partial<RuleLimits>,
  config: Readonly<Record<string, number>>,
  reason: string,
) {
  const newest = (await readRules()).rules.find(({ code }) => code === rule.code) ?? rule
  await api.patch(path`/staff/economy/rules/${rule.code}`, {
    ...limitsOf(newest),
    ...limits,
    config: { ...newest.config, ...config },
    reason,
  })
}

export const adjustWallet = (userId: Snowflake, amount: number, reason: string) =>
  api.post<MaybeHeld>(path`/staff/economy/wallets/${userId}/adjust`, { amount, reason })

export const takeBackEarning = (entryId: Snowflake, reason: string) =>
  api.post(path`/staff/economy/entries/${entryId}/clawback`, { reason })
