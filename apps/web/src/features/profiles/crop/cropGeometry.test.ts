/*
 * Checks the crop geometry, mostly with a 1000 × 500 image behind a 280 × 280 frame, by comparing
 * the visible rectangle after centring, zooming and moving.
 */
import { expect, test } from 'vitest'
import { centredView, computeCropRect, cropOutputSize, cropScale, movedBy, zoomedTo } from './cropGeometry'

const IMAGE = { width: 1000, height: 500 }
const FRAME = { width: 280, height: 280 }
const shown = ({ zoom, offset }: ReturnType<typeof centredView>) =>
  computeCropRect(IMAGE, FRAME, cropScale(IMAGE, FRAME, zoom), offset)

test('the middle of the image stays in the middle, at every zoom', () => {
  // The scale is max(0.28, 0.56) = 0.56, so the image is drawn 560 wide with an offset of -140,
  // and 140 / 0.56 = 250.
  const start = centredView(IMAGE, FRAME)
  expect(shown(start)).toEqual({ x: 250, y: 0, width: 500, height: 500 })
  const steps = Array.from({ length: 10 })
  const near = steps.reduce<typeof start>((view) => zoomedTo(IMAGE, FRAME, view, view.zoom + 0.1), start)
  // Exact only because `zoomedTo` rounds to hundredths at each step; ten plain additions of 0.1
  // would drift.
  expect(near.zoom).toBe(2)
  expect(shown(near)).toEqual({ x: 375, y: 125, width: 250, height: 250 })
})

test('the image covers the frame however it is moved', () => {
  const near = zoomedTo(IMAGE, FRAME, centredView(IMAGE, FRAME), 9)
  expect(near.zoom).toBe(4)
  const corner = movedBy(IMAGE, FRAME, near, -9999, -9999)
  // At a scale of 2.24 the image is 2240 wide, so x is held at -1960, and 1960 / 2.24 = 875.
  expect(shown(corner)).toEqual({ x: 875, y: 375, width: 125, height: 125 })
  expect(shown(zoomedTo(IMAGE, FRAME, corner, 1))).toEqual({ x: 500, y: 0, width: 500, height: 500 })
})

test('no part extends beyond the image, however its sides are rounded', () => {
  const image = { width: 281, height: 281 }
  const corner = movedBy(image, FRAME, zoomedTo(image, FRAME, centredView(image, FRAME), 2), -999, -999)
  const rect = computeCropRect(image, FRAME, cropScale(image, FRAME, 2), corner.offset)
  // Width and position are both 140.5 before rounding; two times 141 would exceed 281, so the
  // position is held at 140.
  expect(rect).toEqual({ x: 140, y: 140, width: 141, height: 141 })
})

test.each([
  [300, 1, 512, { width: 300, height: 300 }],
  [2000, 1, 512, { width: 512, height: 512 }],
  [1999, 2.5, 1500, { width: 1500, height: 600 }],
])('%d px at an aspect of %d are stored at most %d px wide', (width, aspect, max, size) => {
  expect(cropOutputSize({ width, height: width / aspect }, aspect, max)).toEqual(size)
})
