import { expect, test } from 'vitest'
import { byteTicks, labelledDays, niceTicks, trendPaths, trendScale } from './trendGeometry'

const MB = 1024 ** 2

test.each([
  [0, [0, 1]],
  [Number.NaN, [0, 1]],
  [1, [0, 0.5, 1]],
  [3, [0, 1, 2, 3]],
  [7, [0, 2.5, 5, 7.5]],
  [12, [0, 5, 10, 15]],
  [100, [0, 50, 100]],
  [0.3, [0, 0.1, 0.2, 0.3]],
])('the grid for a maximum of %d has round values that include it', (maximum, ticks) => {
  expect(niceTicks(maximum)).toEqual(ticks)
})

test('the grid for sizes is round in the displayed unit', () => {
  expect(byteTicks(3.5 * MB)).toEqual([0, 2 * MB, 4 * MB])
  expect(byteTicks(5000 * 1024 ** 4).at(-1)).toBe(6000 * 1024 ** 4)
})

test('a day without a value interrupts the line, and a single day is a dot', () => {
  const points = [2, 1, null, 2, undefined, 0].map((value, index) => ({ day: `2027-01-0${index + 1}`, value }))
  const { line, area, dots } = trendPaths(points, trendScale(154, 6, [0, 1, 2]))
  expect(line).toBe('M44.0,10.0L64.0,68.0M104.0,10.0M144.0,126.0')
  expect(area).toMatch(/^M44\.0,126L44\.0,10\.0L64\.0,68\.0L64\.0,126Z/)
  expect(dots).toEqual([
    { x: 104, y: 10 },
    { x: 144, y: 126 },
  ])
})

test.each([
  ['no room for a third name', 200, 30, [0, 29]],
  ['room for all five', 360, 30, [0, 7, 15, 22, 29]],
  ['fewer days than names', 360, 3, [0, 1, 2]],
  ['one day', 360, 1, [0]],
  ['none', 360, 0, []],
])('the labels of the days have equal distances: %s', (_, plotWidth, days, named) => {
  expect(labelledDays(plotWidth, days)).toEqual(named)
})
