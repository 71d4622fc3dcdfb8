// @vitest-environment node

import type { EconomyOverview, RewardRule, RiskFlag, StaffWallet } from '@kelva/contract/staff/economy'
import type { ApprovalRequest, StaffPage } from '@kelva/contract/staff/governance'
import type { PaymentExport, PaymentListPage } from '@kelva/contract/staff/payments'
import { beforeEach, expect, test } from 'vitest'
import { controls, names, sandbox, signInAll } from '../testPlatform'
import type { Visitor } from '../visitor'
import { SAMPLE_CODE } from '../world'

const reason = 'Ekip denemesi'
let asli: Visitor
let kerem: Visitor
/**
 * A name that is not in the sample world fails here with a type error and not in a later request.
 */
const idOf = (username: string) => sandbox.platform.world.accountByName(username)!.user.id

beforeEach(async () => {
  ;[asli, kerem] = (await signInAll('asli', 'kerem')) as [Visitor, Visitor]
  // Both confirm themselves with the code, because the first test needs kerem to approve what asli
  // has asked for.
  for (const one of [asli, kerem]) await one.call('POST', '/staff/sudo', { code: SAMPLE_CODE })
})

/**
 * Read through the staff route as asli each time, so a test sees what the API answers and not the
 * state behind it.
 */
const walletOf = async (username: string) =>
  (await asli.call<StaffWallet>('GET', `/staff/economy/wallets/${idOf(username)}`)).body
/**
 * The answer is returned unchecked. A caller has to look at the status or body to know whether the
 * amount was booked or is waiting.
 */
const adjust = (username: string, amount: number) =>
  asli.call('POST', `/staff/economy/wallets/${idOf(username)}/adjust`, { amount, reason })

test('small adjustments are made at once, larger ones and a day full of them wait for a second person', async () => {
  const { balance } = await walletOf('can')
  expect((await adjust('can', 400)).body).toEqual({})
  // The second amount is smaller than the first and still waits. Set off against each other the
  // two would come to 200, less than what has just passed, so the limit does not go by the net
  // sum.
  expect((await adjust('can', -200)).body).toMatchObject({
    approval: { action: 'ZEL_ADJUST', payload: { amount: -200 } },
  })
  // The list must match in length too: one entry means that the waiting adjustment has left no
  // trace in the wallet.
  expect(await walletOf('can')).toMatchObject({ balance: balance + 400, entries: [{ type: 'ADMIN_ADJUST', reason }] })
  const { items } = (await kerem.call<StaffPage<ApprovalRequest>>('GET', '/staff/approvals')).body
  const held = items.find(({ action }) => action === 'ZEL_ADJUST')!
  await kerem.call('POST', `/staff/approvals/${held.id}/approve`, {})
  // Both have been booked by now: 400 − 200 leaves 200 more than at the start.
  expect((await walletOf('can')).balance).toBe(balance + 200)
  // Nobody adjusts their own wallet, however small the amount.
  expect((await adjust('asli', 5)).status).toBe(403)
})

test('an earning is taken back once, below zero if need be, and what comes next pays for it', async () => {
  // Starting from zero makes the debt equal to the earning that is taken back.
  await controls.setBalance('mert', 0)
  const earning = (await walletOf('mert')).entries.find(({ type }) => type === 'EARN')!
  const takeBack = () => asli.call('POST', `/staff/economy/entries/${earning.id}/clawback`, { reason })
  // The two calls run one after the other, so the first is complete when the second is refused.
  expect([(await takeBack()).status, (await takeBack()).status]).toEqual([204, 409])
  const after = await walletOf('mert')
  // The newest entry stands first, and it names the earning that it takes back.
  expect([after.balance, after.entries[0]?.metadata.entryId]).toEqual([-earning.amount, earning.id])
  // The debt is paid before anything is left over: −amount + amount + 7 is 7.
  await adjust('mert', earning.amount + 7)
  expect((await walletOf('mert')).balance).toBe(7)
})

test('a changed rule pays by its new numbers at once, and a rule that is off pays nothing', async () => {
  const { rules } = (await asli.call<{ rules: RewardRule[] }>('GET', '/staff/economy/rules')).body
  const streak = rules.find(({ code }) => code === 'streak_7')!
  const save = (change: Partial<RewardRule>) =>
    asli.call('PATCH', '/staff/economy/rules/streak_7', { ...streak, ...change, reason })
  // The streak cannot be changed to one day; the request is refused as a whole.
  expect((await save({ config: { days: 1 } })).status).toBe(400)
  await save({ amount: 33, maxPerPeriod: 5, maxAmountPerPeriod: 40 })
  const paid = async () => (await controls.reward('can', 'streak_7')).reward?.amount
  // The limit on the amount cuts the second payment to 40 − 33 = 7. The third finds nothing left,
  // although only two of the five payments have been used.
  expect([await paid(), await paid(), await paid()]).toEqual([33, 7, undefined])
  await save({ enabled: false })
  expect(await paid()).toBeUndefined()
})

test('in shadow mode the rules are worked out for the books, and nobody is paid', async () => {
  const overview = async () => (await asli.call<EconomyOverview>('GET', '/staff/economy/overview')).body
  await controls.changeSetting('economy', { mode: 'shadow' })
  const before = await overview()
  const { balance } = await walletOf('can')
  await controls.reward('can', 'streak_7')
  // The second call adds nothing to the demand: it grows by 50 and not by 100, so the limits of a
  // rule also hold in shadow mode.
  await controls.reward('can', 'streak_7')
  expect(await overview()).toMatchObject({ demand: before.demand + 50, distributed: before.distributed })
  expect((await walletOf('can')).balance).toBe(balance)
})

test('what somebody earns is held while they are under suspicion, and is free once that is cleared up', async () => {
  // Low enough that mert counts as suspicious with the risk he has in the sample world.
  await controls.changeSetting('economy', { riskThreshold: 10 })
  const before = await walletOf('mert')
  await controls.reward('mert', 'streak_7')
  // The 50 goes to pending and leaves the balance alone.
  expect(await walletOf('mert')).toMatchObject({ balance: before.balance, pending: before.pending + 50 })
  const { flags } = (await asli.call<{ flags: RiskFlag[] }>('GET', '/staff/economy/risk?filter=open')).body
  const own = flags.find(({ user }) => user?.username === 'mert')!
  await asli.call('POST', `/staff/economy/risk/${own.id}/resolve`, { resolution: reason })
  // The wallet is read a second after the flag was resolved, and by then the held amount has to be
  // in the balance.
  sandbox.platform.setClock(sandbox.platform.now() + 1000)
  expect(await walletOf('mert')).toMatchObject({ balance: before.balance + 50 })
})

test('payments are found by any of their numbers, and a refund that fails can be tried again', async () => {
  const list = async (query = '') => (await asli.call<PaymentListPage>('GET', `/staff/payments${query}`)).body
  const [payment] = (await list()).items
  // One exact result: the provider's own number finds this payment and no other.
  expect((await list(`?ref=${payment!.providerTxn}`)).items).toEqual([payment])
  expect((await list('?user=kerem')).totals).toMatchObject({ count: 0, paidKurus: 0 })
  const refund = () => asli.call('POST', `/staff/payments/${payment!.id}/refund`, { reason })
  // From here on refunds fail, until the switch is turned back below.
  await controls.refund(false)
  // The failure is reported as an outcome in the body, which lets the staff see it and try again.
  expect((await refund()).body).toEqual({ outcome: 'failed' })
  // Apart from the status and the reason the payment must be unchanged. The attention count of 1
  // means that nothing else is waiting for the staff.
  expect(await list()).toMatchObject({
    items: expect.arrayContaining([{ ...payment, status: 'FAILED', failureReason: 'refund-failed' }]),
    totals: { attention: 1 },
  })
  await controls.refund(true)
  expect((await refund()).body).toEqual({ outcome: 'refunded' })
  // A failed refund may be repeated, but one that went through is final.
  expect((await refund()).status).toBe(409)

  const { body: file } = await asli.call<PaymentExport>('POST', '/staff/payments/export', {
    status: 'REFUNDED',
    reason,
  })
  // One row, because the payment refunded above is the only one with that status.
  expect(file).toMatchObject({ rows: 1, truncated: false })
  expect(file.csv).toContain(payment!.id)
})

test('a payment for a code that cannot be delivered goes back, and waits for the staff where it cannot', async () => {
  const { orders } = sandbox.platform.world.economy
  const order = [...orders.values()].find(({ method, status }) => method === 'try' && status === 'FULFILLED')!
  // Sets a finished order back to the moment of delivery, now for the pack that has no codes, and
  // lets five seconds pass. It can run twice on the same order because it resets the status and
  // the time on each call.
  const deliver = async () => {
    Object.assign(order, { itemId: names.items.kiyi_ligi_1200, status: 'FULFILLING', since: sandbox.platform.now() })
    sandbox.platform.setClock(sandbox.platform.now() + 5000)
    const { items } = (await asli.call<PaymentListPage>('GET', `/staff/payments?ref=${order.id}`)).body
    return items[0]
  }
  await controls.refund(false)
  // The payment is kept as failed without a refund number, and stays open for a refund by hand.
  expect(await deliver()).toMatchObject({ status: 'FAILED', refundRef: null, canRefund: true })
  await controls.refund(true)
  // With refunds working the same order goes back by itself, and there is nothing left to refund.
  expect(await deliver()).toMatchObject({ status: 'REFUNDED', refundRef: expect.any(String), canRefund: false })
})
