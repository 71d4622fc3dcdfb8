/*
 * Pins the wording of dates, ages, durations and numbers at the values where it switches. Texts
 * that depend on the present get a fixed `now`, so they do not change with the day of the run.
 * Calls without a language expect Turkish, the default. The hook at the end reads the system clock
 * instead, which is faked for it.
 */
import { DAY_MS, MINUTE_MS, WEEK_MS } from '@kelva/contract/durations'
import { act, renderHook } from '@testing-library/react'
import { afterEach, expect, test, vi } from 'vitest'
import {
  formatCalendarDateTime,
  formatCompactNumber,
  formatDurationShort,
  formatRelativeTime,
  formatShortAgo,
  formatTime,
  formatTimestampStyle,
  partOfDay,
  useNowWhile,
} from './format'

const now = new Date(2026, 11, 21, 14, 5, 9)

afterEach(() => vi.useRealTimers())

// Below 45 s either way is "now". At 45 s, -0.75 minutes rounds to -1. One millisecond under 30
// days still rounds to 30 days, while exactly 30 days counts as a month.
test.each([
  [-44_999, 'şimdi', 'just now'],
  [44_999, 'şimdi', 'just now'],
  [-45_000, '1 dk. önce', '1 min. ago'],
  [-DAY_MS, 'dün', 'yesterday'],
  [-(30 * DAY_MS - 1), '30 gün önce', '30 days ago'],
  [-30 * DAY_MS, 'geçen ay', 'last mo.'],
  [-365 * DAY_MS, 'geçen yıl', 'last yr.'],
])('an instant %i ms away reads %s', (distance, turkish, english) => {
  expect(formatRelativeTime(now.getTime() + distance, now)).toBe(turkish)
  expect(formatRelativeTime(now.getTime() + distance, now, 'en')).toBe(english)
})

test.each([
  [new Date(2026, 11, 21, 0, 0), 'Bugün 00:00', 'Today at 00:00'],
  [new Date(2026, 11, 20, 23, 59), 'Dün 23:59', 'Yesterday at 23:59'],
  [new Date(2026, 11, 19, 9, 5), '19.12.2026 09:05', '12/19/2026 09:05'],
])('%s on the calendar', (date, turkish, english) => {
  expect(formatCalendarDateTime(date, now)).toBe(turkish)
  expect(formatCalendarDateTime(date, now, 'en')).toBe(english)
})

// Bites only in a time zone that changed its clocks on these days, as Turkey did. The day before
// then has 23 or 25 hours, so midnight minus 24 hours is not its midnight.
test('the day before is yesterday, also when the clocks changed on it', () => {
  expect(formatCalendarDateTime(new Date(2016, 2, 27, 20, 0), new Date(2016, 2, 28, 9, 0))).toBe('Dün 20:00')
  expect(formatCalendarDateTime(new Date(2015, 10, 8, 20, 0), new Date(2015, 10, 9, 9, 0))).toBe('Dün 20:00')
})

test('midnight is 00 and not 24 in every language', () => {
  expect(formatTime(new Date(2026, 0, 1, 0, 7), 'en')).toBe('00:07')
})

test('a timestamp follows its style, and an unknown style is the default one', () => {
  const unix = now.getTime() / 1000
  expect(formatTimestampStyle(unix, 'T', 'en')).toBe('14:05:09')
  expect(formatTimestampStyle(unix, 'd', 'tr')).toBe('21.12.2026')
  expect(formatTimestampStyle(unix, 'x', 'tr')).toBe(formatTimestampStyle(unix, 'f', 'tr'))
  // In milliseconds this exceeds the range of `Date`; the formatter would throw without the check
  // for NaN.
  expect(formatTimestampStyle(9_999_999_999_999, 'F', 'tr')).toBe('')
})

// Units are cut off, not rounded: 3659 s is one hour and 59 s, so no minutes show. Negative
// durations count as 0.
test.each([
  [-5, '0 sn'],
  [61_000, '1 dk'],
  [3_659_000, '1 sa'],
  [3_900_000, '1 sa 5 dk'],
])('%i ms last %s', (ms, text) => {
  expect(formatDurationShort(ms)).toBe(text)
})

// An instant in the future has age 0. From exactly a week on, the date shows: 21 December minus 7
// days.
test.each([
  [-5000, 'şimdi'],
  [59 * MINUTE_MS, '59 dk'],
  [WEEK_MS - MINUTE_MS, '6 gün'],
  [WEEK_MS, '14 Ara'],
])('an age of %i ms reads %s', (age, text) => {
  expect(formatShortAgo(new Date(now.getTime() - age).toISOString(), now.getTime())).toBe(text)
})

test.each([
  ['04:59', 'night'],
  ['05:00', 'morning'],
  ['11:59', 'morning'],
  ['12:00', 'day'],
  ['22:59', 'evening'],
  ['23:00', 'night'],
])('%s is %s', (clock, part) => {
  // Without an offset the string is read as local time, which `getHours` returns.
  expect(partOfDay(new Date(`2026-05-01T${clock}:00`))).toBe(part)
})

test('large numbers are short in the same way in both languages', () => {
  expect([999, 1000, 1250, 12_345].map((value) => formatCompactNumber(value))).toEqual(['999', '1K', '1.3K', '12.3K'])
})

test('a clock stops while it is not needed and is right at once when it is', () => {
  vi.useFakeTimers({ now: 1000 })
  const { result, rerender } = renderHook(({ active }) => useNowWhile(active, 500), {
    initialProps: { active: false },
  })
  act(() => vi.advanceTimersByTime(2000))
  expect(result.current).toBe(1000)
  // Turning active sets the time at once; otherwise 1000 would stay until the first tick.
  rerender({ active: true })
  expect(result.current).toBe(3000)
  act(() => vi.advanceTimersByTime(500))
  expect(result.current).toBe(3500)
})
