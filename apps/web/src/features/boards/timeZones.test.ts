import { afterEach, expect, test, vi } from 'vitest'
import { formatCardDue, fromLocalInputValue, toLocalInputValue } from './card/cardDates'
import { moveDueToDay, parseDayKey } from './schedule'

const zone = process.env.TZ
afterEach(() => vi.stubEnv('TZ', zone))

test.each([
  ['Europe/Istanbul', '2026-04-02T20:30:00.000Z'],
  // The clocks have been put forward in between.
  ['Europe/Berlin', '2026-04-02T21:30:00.000Z'],
])('a card keeps its hour on another day, in %s', (TZ, moved) => {
  vi.stubEnv('TZ', TZ)
  const due = new Date(2026, 2, 20, 23, 30).toISOString()
  expect(moveDueToDay(due, parseDayKey('2026-04-02'))).toBe(moved)
  expect(new Date(moveDueToDay(null, parseDayKey('2026-04-02'))).getHours()).toBe(12)
})

test.each([
  ['Europe/Istanbul', '2026-03-08T21:00:00.000Z'],
  ['America/New_York', '2026-03-09T04:00:00.000Z'],
])('dates are those of the device, in %s', (TZ, midnight) => {
  vi.stubEnv('TZ', TZ)
  expect(toLocalInputValue(midnight)).toBe('2026-03-09T00:00')
  expect(fromLocalInputValue('2026-03-09T00:00')).toBe(midnight)
  expect(formatCardDue('tr', new Date(2026, 2, 9).toISOString())).toBe('9 Mar')
})
