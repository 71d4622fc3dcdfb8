import { expect, test } from 'vitest'
import { parseCustomDuration } from './timeouts'

// 1,5 days is 1.5 × 86,400 = 129,600 seconds; 28.0001 days rounds to 2,419,209, nine past the
// limit.
test.each([
  ['1,5', 'd', 129_600],
  [' 28 ', 'd', 2_419_200],
  ['28.0001', 'd', null],
  ['1', 'm', 60],
  ['0.5', 'm', null],
  ['0', 'h', null],
  ['-2', 'h', null],
  ['', 'h', null],
  ['two', 'h', null],
] as const)('%s %s', (amount, unit, seconds) => {
  expect(parseCustomDuration(amount, unit)).toBe(seconds)
})
