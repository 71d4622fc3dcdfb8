import { HOUR_MS } from '@kelva/contract/durations'
import { expect, test } from 'vitest'
import { arrivalOf, bareUsername, daysUntil, localDay, looksLikeEmail } from './fields'

const now = new Date('2027-03-10T15:00:00')

test.each([
  [5, 1],
  [-5, 0],
  [-30, -1],
  [7 * 24, 7],
  [7 * 24 + 1, 8],
])('a request that is due in %i hours has %i days left', (hours, days) => {
  expect(daysUntil(new Date(now.getTime() + hours * HOUR_MS).toISOString(), now.getTime())).toBe(days)
})

test('an earlier day means its noon, today means the present moment, and an empty field means nothing', () => {
  expect(arrivalOf(localDay(now), now)).toBe(now.toISOString())
  expect(arrivalOf('2027-03-08', now)).toBe(new Date('2027-03-08T12:00:00').toISOString())
  expect(arrivalOf('', now)).toBeUndefined()
  expect([' @ada', 'ada ', '@@ada'].map(bareUsername)).toEqual(['ada', 'ada', '@ada'])
  expect(['a@b.co', 'a@b', '@b.co', 'a @b.co'].map(looksLikeEmail)).toEqual([true, false, false, false])
})
