/*
 * Checks with a fake clock when grouped calls run and what cancelling reports. The fake timers
 * also replace `Date.now`, from which the burst reckons its limit.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createBurst } from './burst'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/** Calls `touch` at the given moments; returns when the function ran. */
function runsOf(touches: number[]): number[] {
  const start = Date.now()
  const runs: number[] = []
  const burst = createBurst(() => runs.push(Date.now() - start))
  for (const at of touches) setTimeout(burst.touch, at)
  vi.runAllTimers()
  return runs
}

// In the last row the touch at 2800 has only 200 ms of the limit left, so the run comes at 3000.
// The touch at 3500 starts a new group, which ends at 6500.
test.each([
  ['one change is followed once it is quiet', [0], [1500]],
  ['a burst is followed once', [0, 200, 400, 600], [2100]],
  [
    'changes without end are followed every three seconds',
    [0, 700, 1400, 2100, 2800, 3500, 4200, 4900, 5600, 6300],
    [3000, 6500],
  ],
])('%s', (_, touches, expected) => {
  expect(runsOf(touches)).toEqual(expected)
})

test('a cancelled burst does not run any more, and reports whether a run was due', () => {
  const run = vi.fn()
  const burst = createBurst(run)
  burst.touch()
  expect([burst.cancel(), burst.cancel()]).toEqual([true, false])
  vi.runAllTimers()
  expect(run).not.toHaveBeenCalled()
})
