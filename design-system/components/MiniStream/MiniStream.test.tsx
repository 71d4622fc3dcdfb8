/*
 * Checks the corner and key arithmetic with plain numbers, then drives a rendered floating stream
 * with pointer events to tell a click from a drag and from a cancelled press.
 */
import { fireEvent, render, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { MiniStream } from './MiniStream'
import { cornerForKey, cornerPoint, growthForKey, nearestCorner, type PipCorner } from './placement'

const area = { width: 1000, height: 800 }
const panel = { width: 300, height: 200 }

test('a dropped panel goes to the corner nearest to its middle, and stays in sight of a small window', () => {
  // The middle decides: 351 + 150 = 501 is right of 500, and 299 + 100 = 399 is above 400. In the
  // next case 499 is left, and exactly 400 already counts as the bottom.
  expect(nearestCorner({ x: 351, y: 299 }, area, panel)).toBe('top-right')
  expect(nearestCorner({ x: 349, y: 300 }, area, panel)).toBe('bottom-left')
  expect(cornerPoint('bottom-right', area, panel, 16)).toEqual({ x: 684, y: 584 })
  // The panel is larger than this area, so the margin takes the place of a negative position.
  expect(cornerPoint('bottom-right', { width: 280, height: 100 }, panel, 16)).toEqual({ x: 16, y: 16 })
})

test.each<[string, PipCorner, PipCorner | undefined, number | undefined]>([
  ['ArrowLeft', 'top-right', 'top-left', 32],
  ['ArrowLeft', 'bottom-left', 'bottom-left', -32],
  ['ArrowUp', 'bottom-right', 'top-right', 32],
  ['-', 'top-left', undefined, -32],
  ['Enter', 'top-left', undefined, undefined],
])('%s at the %s corner leads to %s, and on the grip changes the width by %s', (key, at, corner, growth) => {
  expect(cornerForKey(key, at)).toBe(corner)
  expect(growthForKey({ key, shiftKey: false }, at)).toBe(growth)
})

test('a press on the picture leads back to the call, unless it became a drag or was taken away', () => {
  const [onReturn, onPositionChange] = [vi.fn(), vi.fn()]
  render(
    <MiniStream
      floating
      person={{ id: '1', name: 'Deniz' }}
      media={<b>Film</b>}
      position="bottom-right"
      onPositionChange={onPositionChange}
      onReturn={onReturn}
    />,
  )
  const stream = screen.getByRole('region')
  // `takeHold` calls this on the section, so it has to exist whatever the test's DOM supports.
  stream.setPointerCapture = () => {}
  const press = (x: number, end: 'pointerUp' | 'pointerCancel') => {
    fireEvent.pointerDown(screen.getByText('Film'), { pointerId: 1, button: 0, clientX: 1000, clientY: 700 })
    fireEvent.pointerMove(stream, { pointerId: 1, clientX: x, clientY: 700 })
    fireEvent[end](stream, { pointerId: 1, clientX: x, clientY: 700 })
  }
  // Three pixels stay below the drag threshold, and a cancelled press is no click: neither handler
  // runs.
  press(1003, 'pointerCancel')
  // Moves 900 px to the left. Without layout the grip is (1000, 700), so the panel would be at
  // (-900, 0) and is kept at (0, 0), nearest to the top left.
  press(100, 'pointerUp')
  expect(onReturn).not.toHaveBeenCalled()
  expect(onPositionChange).toHaveBeenCalledExactlyOnceWith('top-left')
  // The owner has not taken over the new corner, so the panel stays where it was.
  expect(stream.dataset.corner).toBe('bottom-right')
  press(1003, 'pointerUp')
  expect(onReturn).toHaveBeenCalledOnce()
})
