/*
 * Covers the plain calculations behind the economy pages: which switches follow a change of mode
 * or market, what share of the budget is used, and which ledger entries can still be taken back.
 */
import type { StaffLedgerEntry } from '@kelva/contract/staff/economy'
import { SETTING_DEFAULTS } from '@kelva/contract/staff/settings'
import { expect, test } from 'vitest'
import { budgetShare } from './overview/EconomyOverviewTab'
import { withMarket, withMode } from './settings/economyDraft'
import { earningsToTakeBack } from './wallet/ledger'

test('closing the market or leaving a selling mode stops the sale of codes, and nothing starts by itself', () => {
  const open = { marketEnabled: true, epinTryEnabled: true, zelRedeemEpinEnabled: true }
  const closed = { marketEnabled: false, epinTryEnabled: false, zelRedeemEpinEnabled: false }
  const live = { ...SETTING_DEFAULTS.economy, mode: 'live' as const, ...open }
  // The staff mode sells too, so moving there from live leaves the three switches on.
  expect(withMode(live, 'staff')).toMatchObject(open)
  expect(withMode(withMode(live, 'shadow'), 'live')).toMatchObject(closed)
  // Reopening the market brings back only the market switch; the two switches for codes stay off
  // until someone turns them on.
  expect(withMarket(withMarket(live, false), true)).toMatchObject({ ...closed, marketEnabled: true })
})

// The budget is in lira and the cost in kuruş, a hundredth of a lira, so dividing one by the other
// already gives per cent: 74,500 / 1000 is 74.5, rounded to 75.
test.each([
  [0, 5000, null],
  [1000, 74_500, 75],
  [1000, 89_400, 89],
  [1000, 89_500, 90],
])('of a budget of %i lira, %i kuruş are %s per cent', (budgetTry, monthCostKurus, share) => {
  expect(budgetShare({ budgetTry, monthCostKurus })).toBe(share)
})

test('earnings can be taken back once, also while they are held', () => {
  const entry = (id: string, more: Partial<StaffLedgerEntry>): StaffLedgerEntry => ({
    ...{ id, type: 'EARN', amount: 0, pendingAmount: 0, createdAt: '', balanceAfter: 0 },
    ...{ ruleCode: null, reason: null, metadata: {} },
    ...more,
  })
  // Entry 1 was already taken back by entry 5, entry 3 has neither an amount nor a pending one,
  // and entry 4 is a spending. That leaves entry 2, whose 30 are still pending.
  const entries = [
    entry('5', { type: 'CLAWBACK', amount: -10, metadata: { entryId: '1' } }),
    entry('4', { type: 'SPEND', amount: -10 }),
    entry('3', {}),
    entry('2', { pendingAmount: 30 }),
    entry('1', { amount: 10 }),
  ]
  expect([...earningsToTakeBack(entries)]).toEqual(['2'])
})
