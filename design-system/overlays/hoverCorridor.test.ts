/*
 * Checks the corridor geometry on plain numbers, without a page.
 */
import { expect, test } from 'vitest'
import { convexHull, hoverCorridor, isInside } from './hoverCorridor'

test('the hull drops inner and collinear points', () => {
  const square = [
    { x: 0, y: 0 },
    { x: 10, y: 0 },
    { x: 10, y: 10 },
    { x: 0, y: 10 },
  ]
  // (5, 0) lies on an edge and (5, 5) in the middle, so neither is a corner.
  const hull = convexHull([...square, { x: 5, y: 0 }, { x: 5, y: 5 }])
  expect(hull).toHaveLength(4)
  expect(hull).toEqual(expect.arrayContaining(square))
  expect(
    convexHull([
      { x: 1, y: 1 },
      { x: 1, y: 1 },
    ]),
  ).toEqual([{ x: 1, y: 1 }])
})

test('the way from a trigger to the tooltip on its right is open, the way past it is not', () => {
  const trigger = { left: 0, right: 40, top: 100, bottom: 140 }
  const tooltip = { left: 60, right: 200, top: 60, bottom: 180 }
  // The exit is on the right edge, so the corridor begins 5 px inside, at (35, 115) and (35, 125).
  // Its upper edge is at y = 71 for x = 55, above 95, but at 99.6 for x = 42, below 60.
  const corridor = hoverCorridor({ x: 40, y: 120 }, trigger, tooltip)
  expect(isInside({ x: 55, y: 95 }, corridor)).toBe(true)
  expect(isInside({ x: 42, y: 60 }, corridor)).toBe(false)
  expect(isInside({ x: 30, y: 120 }, corridor)).toBe(false)
})
