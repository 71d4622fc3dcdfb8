/*
 * Checks that typed amounts become milliseconds, with a comma as the decimal sign, and that
 * unusable ones give null.
 */
import { expect, test } from 'vitest'
import { customTimeoutMs } from './timeoutDuration'

test.each([
  ['1,5', 'd', 129_600_000],
  ['28', 'd', 2_419_200_000],
  ['1', 'm', 60_000],
  ['0.9', 'm', null],
  ['29', 'd', null],
  ['0', 'h', null],
  ['-2', 'h', null],
  ['', 'h', null],
  ['two', 'h', null],
] as const)('%s %s', (amount, unit, ms) => {
  expect(customTimeoutMs(amount, unit)).toBe(ms)
})
