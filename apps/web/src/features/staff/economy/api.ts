/** The requests of the staff for the economy. */

import type { Snowflake } from '@kelva/contract/records'
import type { RiskFlagFilter } from '@kelva/contract/staff/choices'
import type { EconomyOverview, RewardRule, RiskFlag, StaffWallet } from '@kelva/contract/staff/economy'
import type { MaybeHeld, StaffPage } from '@kelva/contract/staff/governance'
import { queryOptions, useQuery, useQueryClient } from '@tanstack/react-query'
import { api, path } from '../../../core/server/api'
import { updateCachedData } from '../../../core/server/cachedData'
import { changedToo, newestOf, overNewest, staffQueryKeys, useStaffPages } from '../kit'

const REFRESH_MS = 60_000

export const useEconomyOverview = () =>
  useQuery({
    queryKey: staffQueryKeys.economy,
    queryFn: ({ signal }) => api.get<EconomyOverview>('/staff/economy/overview', { signal }),
    refetchInterval: REFRESH_MS,
  })

/**
 * The filter goes into both the key and the request, so the lists of different filters are not
 * mixed up in the cache.
 */
export const useRiskFlags = (filter: RiskFlagFilter) =>
  useStaffPages<StaffPage<RiskFlag>>({
    queryKey: staffQueryKeys.risk(filter),
    path: '/staff/economy/risk',
    query: { filter },
    list: 'flags',
  })

interface RulesAnswer {
  rules: RewardRule[]
}

export const useEconomyRules = () =>
  useQuery({
    queryKey: staffQueryKeys.economyRules,
    queryFn: ({ signal }) => api.get<RulesAnswer>('/staff/economy/rules', { signal }),
  })

/**
 * Key and request are bundled as plain options, so they can also be used without a hook, for
 * instance to prefetch a wallet under the same key.
 */
export const walletQuery = (userId: Snowflake) =>
  queryOptions({
    queryKey: staffQueryKeys.wallet(userId),
    queryFn: ({ signal }) => api.get<StaffWallet>(path`/staff/economy/wallets/${userId}`, { signal }),
  })

export const useStaffWallet = (userId: Snowflake) => useQuery(walletQuery(userId))

export const resolveRiskFlag = (id: Snowflake, resolution: string) =>
  api.post(path`/staff/economy/risk/${id}/resolve`, { resolution })

/** The settings that every rule has; each has further numbers of its own. */
export type RuleLimits = Pick<RewardRule, 'amount' | 'maxPerPeriod' | 'maxAmountPerPeriod' | 'enabled'>

/**
 * Builds a new object with just the four shared fields. The rules tab starts its draft from it,
 * and useSaveRule compares by it.
 */
export const limitsOf = ({ amount, maxPerPeriod, maxAmountPerPeriod, enabled }: RewardRule): RuleLimits => ({
  amount,
  maxPerPeriod,
  maxAmountPerPeriod,
  enabled,
})

/** Saves only what the person has changed of a rule; colleagues' changes are kept. */
export function useSaveRule(rule: RewardRule) {
  const queryClient = useQueryClient()
  return async (limits: Partial<RuleLimits>, config: Partial<RewardRule['config']>, reason: string) => {
    // The rule is read again just before saving, because the one on screen may be older than what
    // a colleague has saved since.
    const newest = await newestOf(rule, { address: '/staff/economy/rules', list: 'rules', key: 'code' })
    // Brings the shown, the edited and the newest rule into one shape so that they can be
    // compared. Other fields, such as the code and the period, stay out of the comparison.
    const numbersOf = (one: RewardRule) => ({ ...limitsOf(one), config: one.config })
    const base = numbersOf(rule)
    // Lays both partial edits over the rule as it was shown. If it showed an amount of 10 and only
    // maxPerPeriod was edited, changed still has the amount 10, equal to base, so the amount does
    // not count as an edit.
    const changed = { ...base, ...limits, config: { ...base.config, ...config } as RewardRule['config'] }
    const { value: saved, isContested } = overNewest(changed, base, numbersOf(newest))
    // A contested value ends the save before the patch is sent, so a colleague's number is not
    // overwritten.
    if (isContested) throw changedToo()
    await api.patch(path`/staff/economy/rules/${rule.code}`, { ...saved, reason })
    // The edits are cleared before the rules are read again, and the old numbers must not appear in between.
    updateCachedData<RulesAnswer>(queryClient, { queryKey: staffQueryKeys.economyRules }, ({ rules }) => ({
      rules: rules.map((one) => (one.code === rule.code ? { ...one, ...saved } : one)),
    }))
  }
}

export const adjustWallet = (userId: Snowflake, adjustment: { amount: number; reason: string }) =>
  api.post<MaybeHeld>(path`/staff/economy/wallets/${userId}/adjust`, adjustment)

/**
 * Takes the identifier of a ledger entry, not of a user. Only the reason is sent along, so the
 * caller cannot choose an amount.
 */
export const takeBackEarning = (entryId: Snowflake, reason: string) =>
  api.post(path`/staff/economy/entries/${entryId}/clawback`, { reason })
