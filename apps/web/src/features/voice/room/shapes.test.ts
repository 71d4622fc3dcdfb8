import { expect, test } from 'vitest'
import { fitStageRows, fitTiles, gridShape, pageCount, pageSlice, stageRowHeight, stageShape } from './shapes'

const text = ({ columns, rows }: { columns: number; rows: number }) => `${columns}×${rows}`

test('tiles have as few columns as keep them large', () => {
  const counts = [0, 1, 2, 3, 4, 5, 6, 7, 9, 10, 12, 40]
  expect(counts.map((count) => text(gridShape(count)))).toEqual([
    '1×1',
    '1×1',
    '2×1',
    '2×2',
    '2×2',
    '3×2',
    '3×2',
    '3×3',
    '3×3',
    '4×3',
    '4×3',
    '4×3',
  ])
  expect([0, 2, 3, 8, 9, 12].map((count) => text(stageShape(count)))).toEqual([
    '3×2',
    '3×2',
    '3×3',
    '3×4',
    '4×4',
    '4×4',
  ])
})

test('a page that does not exist any more shows the last one', () => {
  const tiles = Array.from({ length: 13 }, (_, index) => index)
  expect([pageCount(0), pageCount(12), pageCount(13)]).toEqual([1, 1, 2])
  expect(pageSlice(tiles, 0)).toHaveLength(12)
  expect([pageSlice(tiles, 1), pageSlice(tiles, 7), pageSlice(tiles.slice(0, 2), 1)]).toEqual([[12], [12], [0, 1]])
})

test('tiles fill the width, or the height where that is smaller', () => {
  const pair = { columns: 2, rows: 1 }
  expect(fitTiles(1000, 300, pair)).toEqual({ width: 494, height: 277 })
  expect(fitTiles(1000, 200, pair)).toEqual({ width: 355, height: 200 })
  // A phone's keyboard may leave nothing, and the buttons below must not be covered.
  expect(fitTiles(1000, 0, pair)).toEqual({ width: 0, height: 0 })
})

test('the rows beside a shared screen use the whole width, and get narrower with less height', () => {
  const shape = { columns: 3, rows: 2 }
  expect([stageRowHeight(1000, 3), stageRowHeight(100, 3)]).toEqual([214, 96])
  expect(fitStageRows(1000, 0, shape)).toEqual({ row: 214, column: null })
  expect(fitStageRows(1000, 500, shape)).toEqual({ row: 214, column: null })
  expect(fitStageRows(1000, 312, shape)).toEqual({ row: 150, column: 227 })
  expect(fitStageRows(1000, 40, shape)).toEqual({ row: 48, column: 72 })
})
