import { expect, test } from 'vitest'
import { formatEventWhen } from './eventTime'

const NOW = Date.parse('2026-03-04T20:30:00Z') // Wednesday, half past eleven at night in Istanbul

test.each([
  ['later the same evening', '2026-03-04T20:45:00Z', 'tr', undefined, 'Bugün 23:45'],
  ['after midnight there', '2026-03-04T21:15:00Z', 'tr', undefined, 'Yarın 00:15'],
  ['the same moment further west', '2026-03-04T21:15:00Z', 'en', 'Europe/London', 'Today 21:15'],
  ['within the week', '2026-03-07T17:00:00Z', 'tr', undefined, 'Cumartesi 20:00'],
  ['a week ahead', '2026-03-11T17:00:00Z', 'en', undefined, 'March 11 20:00'],
  ['yesterday', '2026-03-03T17:00:00Z', 'tr', undefined, '3 Mart 20:00'],
] as const)('an event %s', (_, start, language, zone, text) => {
  expect(formatEventWhen(start, NOW, language, zone)).toBe(text)
})
