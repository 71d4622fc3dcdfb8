/*
 * Covers both directions, equality and trimmed spaces; unreadable versions sort below 0.0.0 and
 * equal each other.
 */
import { expect, test } from 'vitest'
import { compareReleaseVersions } from './releases'

test.each([
  ['1.10.0', '1.9.9', 1],
  ['1.3.99', '1.4.0', -1],
  [' 2.0.0', '2.0.0', 0],
  ['beta', '0.0.0', -1],
  ['v1.0.0', '1.0', 0],
])('%s against %s', (first, second, expected) => {
  expect(compareReleaseVersions(first, second)).toBe(expected)
})
