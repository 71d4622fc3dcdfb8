/*
 * Checks the zone list and the sample text, including a saved zone that Intl does not know.
 */
import { expect, test } from 'vitest'
import { formatSample, timeZones } from './timeZones'

/**
 * 21:30 in Istanbul, which is three hours ahead of UTC.
 */
const EVENING = Date.parse('2026-03-05T18:30:00Z')

test('an unknown zone can still be chosen, and shows the time of this device', () => {
  expect(timeZones('Mars/Olympus')).toEqual(expect.arrayContaining(['Europe/Istanbul', 'Mars/Olympus', 'UTC']))
  expect(timeZones('UTC').filter((zone) => zone === 'UTC')).toHaveLength(1)
  // Only the year is compared, since the rest depends on the zone of the machine.
  expect(formatSample(EVENING, 'en', true, 'Mars/Olympus')).toContain('2026')
})

test.each([
  ['tr', true, '5 Mart 2026 Perşembe 21:30'],
  ['en', false, 'Thursday, March 5, 2026 at 9:30 PM'],
] as const)('in %s with a 24-hour clock %s: %s', (language, hour24, expected) => {
  // Intl may put a narrow no-break space before PM.
  expect(formatSample(EVENING, language, hour24, 'Europe/Istanbul').replaceAll('\u202f', ' ')).toBe(expected)
})
