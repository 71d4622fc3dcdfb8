/*
 * Plays random histories against a `Wallet` and against a simple model that keeps every ZEL as a
 * separate coin, then compares the two. Each step may let time pass, earn, spend or give back, and
 * both sides must expire and release at the same `now` before they are compared. The ledger's sums
 * are checked against the same balances. A separate table checks the calendar's periods at the
 * edge of a day.
 */
import { DAY_MS } from '@kelva/contract/durations'
import { expect, test } from 'vitest'
import { dayOf, periodStart } from './calendar'
import { type Parcel, Wallet } from './wallet'

const newWallet = () => {
  let id = 0
  return new Wallet(() => String(++id))
}

/** The same numbers for every run of the test. */
function dice(seed: number) {
  let state = seed
  return (sides: number) => {
    // `Math.imul` and `>>> 0` keep the state an unsigned 32-bit number. The low bits of such a
    // generator repeat quickly, so the result is taken from the higher ones.
    state = (Math.imul(state, 1_103_515_245) + 12_345) >>> 0
    return (state >>> 8) % sides
  }
}

test('after any run of earning, spending, giving back and waiting the ledger adds up to what is there', () => {
  for (let seed = 1; seed <= 40; seed++) {
    const roll = dice(seed)
    const wallet = newWallet()
    const taken: Parcel[][] = []
    let now = 0
    // A plain model: single coins, each with its end and the moment from which it can be spent.
    let coins: { expiresAt: number; freeAt: number }[] = []
    const free = () => coins.filter(({ freeAt }) => freeAt <= now)
    for (let step = 0; step < 400; step++) {
      const what = roll(5)
      if (what === 0) now += roll(20) * DAY_MS
      coins = coins.filter(({ expiresAt }) => expiresAt > now)
      wallet.settle(now)
      if (what === 1 || what === 2) {
        const parcel = { amount: 1 + roll(30), expiresAt: now + (1 + roll(90)) * DAY_MS }
        // One earning in three is held. The hold may outlast the expiry, so lots also expire while
        // still pending.
        const heldUntil = roll(3) ? null : now + (1 + roll(30)) * DAY_MS
        wallet.add('EARN', parcel, now, { heldUntil })
        const coin = { expiresAt: parcel.expiresAt, freeAt: heldUntil ?? now }
        coins.push(...Array.from({ length: parcel.amount }, () => coin))
      }
      if (what === 3) {
        const price = 1 + roll(60)
        const spent = free().sort((a, b) => a.expiresAt - b.expiresAt)
        const parcels = wallet.take('SPEND', price, now)
        expect(parcels === null).toBe(price > spent.length)
        if (!parcels) continue
        taken.push(parcels)
        for (const coin of spent.slice(0, price)) coins.splice(coins.indexOf(coin), 1)
      }
      if (what === 4) {
        const parcels = taken.pop() ?? []
        if (parcels.length) wallet.giveBack(parcels, now)
        for (const { amount, expiresAt } of parcels) {
          coins.push(...Array.from({ length: amount }, () => ({ expiresAt, freeAt: now })))
        }
        // Parcels may have expired since they were spent. `giveBack` accepts them all the same, so
        // both sides must drop them again before the comparison.
        coins = coins.filter(({ expiresAt }) => expiresAt > now)
        wallet.settle(now)
      }
      const total = (field: 'amount' | 'pendingAmount') => wallet.entries.reduce((sum, one) => sum + one[field], 0)
      expect([wallet.balance, wallet.pending]).toEqual([free().length, coins.length - free().length])
      expect([total('amount'), total('pendingAmount')]).toEqual([wallet.balance, wallet.pending])
    }
  }
})

// Istanbul is three hours ahead of UTC: 20:59Z is still 23:59 on the 23rd, while 21:00Z on the
// 25th is already midnight on Monday the 26th, where day and week start together.
test.each([
  ['2026-10-23T20:59:00Z', '2026-10-23', '2026-10-22T21:00:00Z', '2026-10-18T21:00:00Z', '2026-09-30T21:00:00Z'],
  ['2026-10-25T21:00:00Z', '2026-10-26', '2026-10-25T21:00:00Z', '2026-10-25T21:00:00Z', '2026-09-30T21:00:00Z'],
])('%s is in the day, week and month of Istanbul', (moment, name, day, week, month) => {
  const at = Date.parse(moment)
  expect(dayOf(at)).toBe(name)
  const starts = (['DAY', 'WEEK', 'MONTH'] as const).map((period) => periodStart(period, at))
  expect(starts).toEqual([day, week, month].map((start) => Date.parse(start)))
})
