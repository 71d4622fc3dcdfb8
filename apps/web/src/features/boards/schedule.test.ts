import { expect, test } from 'vitest'
import { boardCard } from './fixtures'
import { cardsByDay, dayKey, dueBucket, groupByDueBucket, parseDayKey, shiftMonth } from './schedule'

// Late on a Wednesday.
const NOW = new Date(2026, 2, 11, 22, 30).getTime()
const at = (...date: [number, number, number, number?, number?]) => new Date(...date).toISOString()

test.each([
  ['a minute ago', { dueAt: at(2026, 2, 11, 22, 29) }, 'overdue'],
  ['at this very moment', { dueAt: new Date(NOW).toISOString() }, 'today'],
  ['tomorrow at midnight', { dueAt: at(2026, 2, 12) }, 'week'],
  ['at the end of Sunday', { dueAt: at(2026, 2, 15, 23, 59) }, 'week'],
  ['as Monday begins', { dueAt: at(2026, 2, 16) }, 'later'],
  ['never', {}, 'none'],
  ['never, and done', { dueDone: true }, 'done'],
] as const)('a card that is due %s', (_, fields, bucket) => {
  expect(dueBucket(boardCard(fields), NOW)).toBe(bucket)
})

test('on a Sunday nothing is left of the week', () => {
  const sunday = new Date(2026, 2, 15, 12).getTime()
  expect(dueBucket(boardCard({ dueAt: at(2026, 2, 16, 9) }), sunday)).toBe('later')
})

test('groups keep the order of their cards and leave out empty ones', () => {
  const cards = [
    boardCard({ id: '1' }),
    boardCard({ id: '2', dueAt: at(2026, 2, 1) }),
    boardCard({ id: '3' }),
    boardCard({ id: '4', dueDone: true }),
  ]
  const groups = groupByDueBucket(cards, NOW).map(({ group, cards }) => [group, ...cards.map(({ id }) => id)])
  expect(groups).toEqual([
    ['overdue', '2'],
    ['none', '1', '3'],
    ['done', '4'],
  ])
})

test('days have their cards by hour, cards of the same minute by identifier as text', () => {
  const due = (id: string, hour: number) => boardCard({ id, dueAt: at(2026, 2, 9, hour) })
  const days = cardsByDay([due('9', 8), due('3', 23), due('10', 8), due('2', 0), boardCard({ id: '1' })])
  expect([...days].map(([day, cards]) => [day, ...cards.map(({ id }) => id)])).toEqual([
    ['2026-03-09', '2', '10', '9', '3'],
  ])
  expect(dayKey(parseDayKey('2026-03-09'))).toBe('2026-03-09')
  expect(parseDayKey('2026-03-09').getHours()).toBe(0)
})

test('months continue into the next year', () => {
  expect(shiftMonth({ year: 2026, month: 11 }, 1)).toEqual({ year: 2027, month: 0 })
  expect(shiftMonth({ year: 2026, month: 0 }, -13)).toEqual({ year: 2024, month: 11 })
})
