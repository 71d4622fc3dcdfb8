/*
 * Checks where timeTexts changes its unit, against a fixed clock: 90 minutes ahead is still told
 * in minutes, while 90 minutes ago is already told as 2 hours.
 */
import { expect, test } from 'vitest'
import { timeTexts } from './arenaText'

const NOW = Date.parse('2026-03-01T20:00:00Z')
const { inTime, ago } = timeTexts('en')
const away = (minutes: number) => new Date(NOW + minutes * 60_000).toISOString()

test.each([
  [inTime, -5, 'this minute'],
  [inTime, 90, 'in 90 minutes'],
  [inTime, 91, 'in 2 hours'],
  [ago, -89, '89 minutes ago'],
  [ago, -90, '2 hours ago'],
  [ago, -35 * 60, '35 hours ago'],
  [ago, -36 * 60, '2 days ago'],
])('%o of %i minutes reads "%s"', (write, minutes, text) => {
  expect(write(away(minutes), NOW)).toBe(text)
})
