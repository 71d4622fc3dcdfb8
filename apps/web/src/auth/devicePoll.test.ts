/*
 * Checks the polling loop for a device's approval against scripted answers and a simulated clock.
 * run hands out the answers in order, records each requested sleep and moves the time on by it, so
 * minutes of waiting pass at once and the list of waits shows the pace. The options are spread
 * last, which lets a test replace the poll, the expiry or the signal.
 */
import { expect, test, vi } from 'vitest'
import { ApiError } from '../core/server/api'
import { abortableSleep, type DevicePollOptions, pollDeviceChallenge } from './devicePoll'
import type { SessionOutcome } from './records'

const session = { kind: 'session', accessToken: 'a' } as SessionOutcome
const pending = { status: 'pending' }
const failure = (status: number, code = 'X', retryAfter?: number) =>
  new ApiError(status, code, '', undefined, retryAfter)

/** Runs the loop on a clock of its own; an Error among the answers is a failed request. */
async function run(answers: unknown[], options: Partial<DevicePollOptions> = {}) {
  const waits: number[] = []
  let time = 0
  const poll = vi.fn(async () => {
    const answer = answers.shift()
    if (answer instanceof Error) throw answer
    return answer as SessionOutcome
  })
  const result = await pollDeviceChallenge({
    signal: new AbortController().signal,
    pollIntervalMs: 3000,
    expiresAt: () => 600_000,
    poll,
    now: () => time,
    sleep: async (ms) => {
      waits.push(ms)
      time += ms
    },
    ...options,
  })
  return { result, waits, polls: poll.mock.calls.length }
}

test('after failures it asks less often, after an answer at the usual pace again', async () => {
  const broken = [failure(503), failure(0, 'NETWORK'), new TypeError('odd')]
  const { result, waits } = await run([pending, ...broken, pending, failure(503), session])
  // The first wait follows the pending answer. Three failures then double it to 6000 and 12 000
  // and stop at 15 000 instead of 24 000; the next pending answer resets it, so the last failure
  // starts at 6000 again.
  expect(waits).toEqual([3000, 6000, 12_000, 15_000, 3000, 6000])
  expect(result).toEqual({ type: 'session', outcome: session })
})

test('a rate limit names the pause, and does not count as a failure', async () => {
  const full = [failure(429, 'RATE_LIMITED', 20), failure(429, 'RATE_LIMITED'), failure(503)]
  // Without a named pause the wait is 5000. The 503 then waits 6000, as a first failure does, so
  // neither rate limit was counted.
  expect((await run([...full, session])).waits).toEqual([20_000, 5000, 6000])
})

test('the wait ends with a refusal, an expired link, or its reason', async () => {
  const gone = failure(410)
  expect((await run([gone])).result).toEqual({ type: 'error', error: gone })
  const elsewhere = { status: 'expired', reason: 'signed-in-elsewhere' }
  expect((await run([elsewhere])).result).toEqual({ type: 'expired', reason: 'signed-in-elsewhere' })
})

test('without any answer it gives up a minute after the link; a new link gives it more time', async () => {
  const silent = () => ({ poll: () => Promise.reject(failure(0, 'NETWORK')) })
  const first = await run([], { ...silent(), expiresAt: () => 30_000 })
  expect(first.result).toEqual({ type: 'expired' })
  // The link ends at 30 000, and one more minute gives the limit of 90 000.
  expect(first.waits.reduce((sum, ms) => sum + ms, 0)).toBeGreaterThan(90_000)
  let asked = 0
  // Only the first call gets the old expiry. The limit becomes 300 000 plus 60 000, which the loop
  // reaches only if it asks for the expiry again while running.
  const resent = await run([], { ...silent(), expiresAt: () => (asked++ === 0 ? 30_000 : 300_000) })
  expect(resent.waits.reduce((sum, ms) => sum + ms, 0)).toBeGreaterThan(360_000)
})

test('leaving ends the sleep at once and drops what comes late', async () => {
  const leaving = new AbortController()
  const asleep = abortableSleep(60_000, leaving.signal)
  const late = run([], {
    signal: leaving.signal,
    poll: async () => {
      // Aborts before the session is returned, so a valid answer arrives too late and must not
      // become the result. The same signal has to wake the sleep of a minute, or the await below
      // would hold up the test.
      leaving.abort()
      return session
    },
  })
  await asleep
  expect((await late).result).toEqual({ type: 'aborted' })
})
