import { expect, test } from 'vitest'
import { monthGrid, monthWeeks } from './months'

test.each([
  ['a February that begins on a Monday', 2027, 2, 28, '2027-02-01', '2027-02-28'],
  ['a month that begins on a Sunday', 2026, 3, 42, '2026-02-23', '2026-04-05'],
  ['a December, into the next year', 2026, 12, 35, '2026-11-30', '2027-01-03'],
])('%s fills whole weeks from Monday on', (_, year, month, length, first, last) => {
  const cells = monthGrid(year, month)
  expect([cells.length, cells[0]?.key, cells.at(-1)?.key]).toEqual([length, first, last])
  expect(cells.filter(({ inMonth }) => inMonth).map(({ day }) => day)).toEqual(
    Array.from({ length: new Date(year, month, 0).getDate() }, (_, index) => index + 1),
  )
  const weeks = monthWeeks(year, month - 1)
  expect(weeks.every((week) => week.length === 7 && week[0]?.getDay() === 1)).toBe(true)
  expect(weeks.flat().map((date) => date.getDate())).toEqual(cells.map(({ day }) => day))
})
