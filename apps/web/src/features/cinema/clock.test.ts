/*
 * Runs ClockSync against a simulated device clock and server, without a network. The tests send
 * pings into a list, answer the newest one with a chosen delay, and compare the estimate with the
 * true server time. Time moves only when a test moves it, except in the slow connection test,
 * which uses fake timers.
 */
import { CINEMA_LIMITS } from '@kelva/contract/cinema'
import { expect, test, vi } from 'vitest'
import { ClockSync } from './clock'

/** A clock that is 90 seconds slow, and a server whose answers take as long as the test says. */
function setUp() {
  let now = 1000
  // The sum of all manual clock changes. Subtracting it from now gives the steady clock, which
  // such a change leaves alone.
  let setBy = 0
  const pings: { nonce: number; sentAt: number }[] = []
  const clock = new ClockSync({
    now: () => now,
    steadyNow: () => now - setBy,
    nonceBase: 5000,
    send: (nonce, sentAt) => pings.push({ nonce, sentAt }),
  })
  // The estimate is off by half the round trip minus the way back: 300 ms with 250 ms back gives
  // 150 - 250 = -100.
  const answer = (rttMs: number, wayBackMs = rttMs / 2) => {
    const { nonce, sentAt } = pings.at(-1)!
    now = sentAt + rttMs
    return clock.onPong(nonce, sentAt, now - setBy - wayBackMs + 90_000)
  }
  const pass = (ms: number) => {
    now += ms
    clock.tick()
  }
  const setClock = (ms: number) => {
    now += ms
    setBy += ms
  }
  return { clock, pings, answer, pass, setClock, error: () => clock.serverNow() - now - 90_000 + setBy }
}

test('a burst measures five times, and the fastest answer counts', () => {
  const { clock, pings, answer, error } = setUp()
  clock.seed(90_700, 1000)
  expect(error()).toBe(-300)
  clock.syncNow()
  answer(300, 250)
  expect([clock.synced, error()]).toEqual([true, -100])
  // The 40 ms answer has equal ways, so its error is 0, and the slower, uneven ones after it must
  // not replace it.
  for (const rtt of [40, 200, 90, 60]) answer(rtt, rtt === 40 ? 20 : rtt)
  expect([pings.length, error()]).toEqual([5, 0])
  // A seed after the first answer must change nothing.
  clock.seed(0, 0)
  expect(error()).toBe(0)
})

test('a lost answer is requested again, and later one ping a minute is enough', () => {
  const { clock, pings, answer, pass } = setUp()
  clock.syncNow()
  // Exactly 1000 ms is not yet lost; the next millisecond is.
  pass(1000)
  expect(pings).toHaveLength(1)
  pass(1)
  expect(pings).toHaveLength(2)
  for (let left = 5; left > 0; left -= 1) answer(20)
  const before = pings.length
  for (let second = 0; second < 59; second += 1) pass(1000)
  expect(pings).toHaveLength(before)
  pass(1000)
  expect(pings).toHaveLength(before + 1)
  // An answer exactly at the limit is still accepted.
  answer(CINEMA_LIMITS.clockResyncRttMs)
  expect(pings).toHaveLength(before + 1)
  pass(CINEMA_LIMITS.clockRefreshMs)
  // So slow an answer is useless, so the clock is measured again.
  answer(CINEMA_LIMITS.clockResyncRttMs + 1)
  // One ping came from the refresh, the other from the new burst.
  expect(pings).toHaveLength(before + 3)
})

test('a slow connection is not measured endlessly', () => {
  vi.useFakeTimers()
  let count = 0
  const clock = new ClockSync({
    send: (nonce, sentAt) => {
      count += 1
      setTimeout(() => clock.onPong(nonce, sentAt, Date.now()), 1300)
    },
  })
  clock.syncNow()
  setInterval(() => clock.tick(), 1000)
  vi.advanceTimersByTime(CINEMA_LIMITS.clockRefreshMs)
  expect([clock.synced, count < 12]).toEqual([true, true])
  vi.useRealTimers()
})

test('a device whose clock was changed measures again', () => {
  const { clock, pings, answer, pass, setClock, error } = setUp()
  clock.syncNow()
  for (let left = 5; left > 0; left -= 1) answer(20)
  pass(1000)
  // The steady clock stays where it was, so the next tick sees a jump of 90 seconds and starts a
  // burst with the sixth ping.
  setClock(90_000)
  pass(1000)
  expect(pings).toHaveLength(6)
  answer(80)
  expect(error()).toBe(0)
})

test('answers to other tabs are ignored', () => {
  const { clock, pings } = setUp()
  clock.syncNow()
  const { nonce, sentAt } = pings[0]!
  expect([clock.onPong(nonce + 1, sentAt, 0), clock.onPong(nonce, sentAt + 1, 0)]).toEqual([false, false])
  expect(clock.onPong(nonce, sentAt, 0)).toBe(true)
  // The first match removed the ping, so a repeated answer no longer counts.
  expect(clock.onPong(nonce, sentAt, 0)).toBe(false)
})
