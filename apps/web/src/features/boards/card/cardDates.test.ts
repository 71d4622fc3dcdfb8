import { expect, test } from 'vitest'
import { formatCardDue } from './cardDates'

test('a card due one minute after midnight shows the hour, not only the day', () => {
  expect(formatCardDue('en', new Date(2026, 2, 9, 0, 1).toISOString())).toBe('9 Mar, 00:01')
})
