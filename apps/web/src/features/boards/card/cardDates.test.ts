import { afterEach, expect, test, vi } from 'vitest'
import { formatCardDue, fromLocalInputValue, toLocalInputValue } from './cardDates'

const zone = process.env.TZ
afterEach(() => vi.stubEnv('TZ', zone))

test.each([
  ['Europe/Istanbul', '2026-03-08T21:00:00.000Z'],
  ['America/New_York', '2026-03-09T04:00:00.000Z'],
])('dates are those of the device, in %s', (TZ, midnight) => {
  vi.stubEnv('TZ', TZ)
  expect(toLocalInputValue(midnight)).toBe('2026-03-09T00:00')
  expect(fromLocalInputValue('2026-03-09T00:00')).toBe(midnight)
  expect(formatCardDue('tr', new Date(2026, 2, 9).toISOString())).toBe('9 Mar')
})

test('a minute after midnight is an hour, not a whole day', () => {
  expect(formatCardDue('en', new Date(2026, 2, 9, 0, 1).toISOString())).toBe('9 Mar, 00:01')
})
