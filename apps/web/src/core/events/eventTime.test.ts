/*
 * Pins down how instants become wall-clock texts and back, with a fixed present and expected
 * values worked out by hand. Cases without a zone expect Istanbul time, three hours ahead of UTC.
 * The instants lie close to midnight, to clock changes and to the turn of the year, where a
 * mistake of an hour changes the day.
 */
import { expect, test } from 'vitest'
import {
  defaultEventStart,
  formatDayTitle,
  formatEventDateLine,
  formatEventWhen,
  formatZonedLocal,
  groupEventsByDay,
  monthRangeInZone,
  parseZonedLocal,
  shiftZonedLocal,
} from './eventTime'

const NOW = Date.parse('2026-03-04T20:30:00Z') // Wednesday, half past eleven at night in Istanbul

// London is still on 4 March at 21:15, while Istanbul is already on the 5th. A weekday alone
// serves for two to six days ahead; on the seventh it would repeat today's name, so the date takes
// over. Yesterday gets its date as well, because only days from today on have names here.
test.each([
  ['later the same evening', '2026-03-04T20:45:00Z', 'tr', undefined, 'Bugün 23:45'],
  ['after midnight there', '2026-03-04T21:15:00Z', 'tr', undefined, 'Yarın 00:15'],
  ['the same moment further west', '2026-03-04T21:15:00Z', 'en', 'Europe/London', 'Today 21:15'],
  ['within the week', '2026-03-07T17:00:00Z', 'tr', undefined, 'Cumartesi 20:00'],
  ['a week ahead', '2026-03-11T17:00:00Z', 'en', undefined, 'March 11 20:00'],
  ['yesterday', '2026-03-03T17:00:00Z', 'tr', undefined, '3 Mart 20:00'],
  ['in a zone that this browser does not know', '2026-03-04T21:15:00Z', 'tr', 'Mars/Base', 'Yarın 00:15'],
] as const)('an event %s', (_, start, language, zone, text) => {
  expect(formatEventWhen(start, NOW, language, zone)).toBe(text)
})

// Berlin's 02:30 on 29 March does not exist. Read as UTC it falls after the change, so the first
// offset is +2 and the guess 00:30Z. There the offset is +1, which gives 01:30Z, shown as 03:30.
// West of UTC the same steps land before the gap, at 01:30.
test.each([
  ['Europe/Istanbul', '2026-01-05T20:00', '2026-01-05T17:00:00.000Z', '2026-01-05T20:00'],
  ['Asia/Kolkata', '2026-01-05T00:10', '2026-01-04T18:40:00.000Z', '2026-01-05T00:10'],
  // Hours that spring skips, and hours that autumn has twice.
  ['Europe/Berlin', '2026-03-29T02:30', '2026-03-29T01:30:00.000Z', '2026-03-29T03:30'],
  ['America/New_York', '2026-03-08T02:30', '2026-03-08T06:30:00.000Z', '2026-03-08T01:30'],
  ['Europe/Berlin', '2026-10-25T02:30', '2026-10-25T01:30:00.000Z', '2026-10-25T02:30'],
  ['America/New_York', '2026-11-01T01:30', '2026-11-01T05:30:00.000Z', '2026-11-01T01:30'],
])('%s writes %s for %s', (zone, local, instant, shownBack) => {
  expect(parseZonedLocal(local, zone)).toBe(instant)
  expect(formatZonedLocal(instant, zone)).toBe(shownBack)
})

// Only the exact form of a date-and-time field is read: no seconds, no space, no zone letter.
test.each(['2026-01-05T20:00:00', '2026-01-05 20:00', '2026-01-05T20:00Z', ''])('"%s" is no time', (text) => {
  expect(parseZonedLocal(text)).toBeNull()
  expect(shiftZonedLocal(text, 60)).toBe(text)
})

// An end on another day brings its date along. St John's is 210 minutes behind; the sign is set
// apart before dividing, which gives 3:30 and not 4:30.
test.each([
  ['Europe/Istanbul', '2026-03-05T17:00Z', '2026-03-05T19:30Z', '5 Mart 2026 Perşembe · 20:00 – 22:30 (GMT+3)'],
  ['Europe/Istanbul', '2026-03-05T17:00Z', '2026-03-05T22:00Z', '5 Mart 2026 Perşembe · 20:00 – 6 Mar 01:00 (GMT+3)'],
  ['Asia/Kolkata', '2026-03-05T17:00Z', null, '5 Mart 2026 Perşembe · 22:30 (GMT+5:30)'],
  ['America/St_Johns', '2026-01-05T17:00Z', null, '5 Ocak 2026 Pazartesi · 13:30 (GMT−3:30)'],
  ['UTC', '2026-03-05T17:00Z', null, '5 Mart 2026 Perşembe · 17:00 (GMT+0)'],
])('in %s the whole date says which clock it goes by', (zone, start, end, text) => {
  expect(formatEventDateLine(start, end, 'tr', zone)).toBe(text)
})

// Unlike the short form, a heading does have a word for yesterday. The year appears only when it
// differs from the present one.
test.each([
  ['2026-03-03T17:00Z', 'tr', 'Dün'],
  ['2026-03-04T21:15Z', 'en', 'Tomorrow'],
  ['2026-03-11T17:00Z', 'en', 'Wednesday, March 11'],
  ['2027-03-11T17:00Z', 'tr', '11 Mart 2027 Perşembe'],
] as const)('the day of %s is called in %s: %s', (start, language, text) => {
  expect(formatDayTitle(start, NOW, language)).toBe(text)
})

// An hour on from 14:20:05 is 15:20:05, which goes up to 16:00. From 14:00:00 it is exactly 15:00
// and stays. One second before 23:00 leads past midnight into the next day.
test.each([
  ['2026-03-04T14:20:05+03:00', '2026-03-04T16:00'],
  ['2026-03-04T14:00:00+03:00', '2026-03-04T15:00'],
  ['2026-03-04T23:30:00+03:00', '2026-03-05T01:00'],
  ['2026-03-04T22:59:59+03:00', '2026-03-05T00:00'],
])('people who plan at %s are offered %s', (now, start) => {
  expect(defaultEventStart(Date.parse(now))).toBe(start)
})

test('days and months end at midnight of the zone', () => {
  const events = ['2026-03-04T20:30Z', '2026-03-04T21:30Z', '2026-03-05T10:00Z'].map((startsAt) => ({ startsAt }))
  expect(groupEventsByDay(events).map(({ key, items }) => [key, items.length])).toEqual([
    ['2026-03-04', 1],
    ['2026-03-05', 2],
  ])
  // Planned for 9 March but started at 23:40 on the 4th, it joins the first day and opens no third
  // group.
  const early = { status: 'ACTIVE', startsAt: '2026-03-09T10:00Z', startedAt: '2026-03-04T20:40Z' } as const
  expect(groupEventsByDay([...events, early]).map(({ items }) => items.length)).toEqual([2, 2])
  // December ends where January of the next year begins.
  expect(monthRangeInZone(2026, 12)).toEqual({ from: '2026-11-30T21:00:00.000Z', to: '2026-12-31T21:00:00.000Z' })
})
