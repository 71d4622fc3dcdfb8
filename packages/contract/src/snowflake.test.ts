/*
 * Checks the identifier helpers at their edges: which strings count as identifiers, how a time
 * survives packing, and how both comparators sort.
 */
import { expect, test } from 'vitest'
import { compareIdStrings, compareSnowflakes, isValidSnowflake, snowflakeFromTime, snowflakeTime } from './snowflake'

test.each([
  ['0', true],
  ['9223372036854775807', true],
  ['9223372036854775808', false],
  ['01', false],
  ['', false],
  ['111111111111111111111', false],
  [12, false],
])('%o is an identifier: %s', (value, valid) => {
  expect(isValidSnowflake(value)).toBe(valid)
})

test('identifiers carry their time and order by value, not by text', () => {
  const moment = Date.parse('2026-07-05T10:20:30.456Z')
  // The fraction is floored away before the shift, so shifting back returns the whole millisecond.
  expect(snowflakeTime(snowflakeFromTime(moment + 0.7))).toBe(moment)
  expect(snowflakeFromTime(0)).toBe(0n)
  expect(['100', '99', '1000'].sort(compareIdStrings)).toEqual(['99', '100', '1000'])
  expect(['100', '99', '1000'].sort(compareSnowflakes)).toEqual(['99', '100', '1000'])
})
