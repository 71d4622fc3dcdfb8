import { afterAll, expect, test } from 'vitest'
import { UI_EN } from './dictionary/en'
import {
  formatBytes,
  formatCalendarTime,
  formatDayLabel,
  formatDuration,
  formatTimeOfDay,
  renderTemplate,
  setHourCycle,
} from './kitFormat'
import { formatUiText } from './locale'

const text = (key: string, values?: Record<string, string | number>) =>
  formatUiText((UI_EN as Record<string, string>)[key] ?? key, values)

afterAll(() => setHourCycle('h23'))

test('yesterday is the calendar day before, also across a month and whatever the hour', () => {
  setHourCycle('h23')
  const lateYesterday = new Date(2026, 0, 31, 23, 59)
  expect(formatCalendarTime(lateYesterday, 'en', text, new Date(2026, 1, 1, 23, 58))).toBe('Yesterday at 23:59')
  expect(formatCalendarTime(new Date(2026, 1, 1, 0, 5), 'en', text, new Date(2026, 1, 1, 23, 58))).toMatch(/^Today at/)
  expect(formatDayLabel(new Date(2026, 0, 30), 'en', text, new Date(2026, 1, 1))).toBe('January 30, 2026')
})

test('the hour cycle takes effect at once, in every language', () => {
  const evening = new Date(2026, 5, 1, 21, 5)
  setHourCycle('h12')
  expect(formatTimeOfDay(evening, 'tr')).toContain('9:05')
  setHourCycle('h23')
  expect(formatTimeOfDay(evening, 'en')).toBe('21:05')
  expect(formatTimeOfDay(new Date(2026, 5, 1, 7, 5), 'tr')).toBe('07:05')
})

test.each([
  [0, 'en', '0 B'],
  [1024, 'en', '1 KB'],
  [1536, 'tr', '1,5 KB'],
  [10 * 1024, 'en', '10 KB'],
  [1024 ** 5, 'en', '1,024 TB'],
  [-1, 'en', ''],
  [Number.NaN, 'en', ''],
] as const)('%d bytes in %s read "%s"', (bytes, locale, result) => {
  expect(formatBytes(bytes, locale)).toBe(result)
})

test.each([
  [59.9, '0:59'],
  [725, '12:05'],
  [3600, '1:00:00'],
  [Number.NaN, '0:00'],
  [-5, '0:00'],
])('%d seconds read %s', (seconds, result) => {
  expect(formatDuration(seconds)).toBe(result)
})

test('a template keeps placeholders that have no node', () => {
  const pieces = renderTemplate('{who}: {what} {why}', { who: 'Ada', what: 'x' })
  expect(pieces.filter((piece) => typeof piece === 'string')).toEqual([': ', ' ', '{why}'])
  expect(pieces).toHaveLength(5)
})
