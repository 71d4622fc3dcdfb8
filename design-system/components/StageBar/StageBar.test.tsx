/*
 * Checks how a running time is written, and that the bar runs a timer only when it has to work out
 * that time itself.
 */
import { render, screen } from '@testing-library/react'
import { afterEach, expect, test, vi } from 'vitest'
import { formatStreamElapsed, StageBar, type StageBarProps } from './StageBar'

const draw = (facts: Partial<StageBarProps>) =>
  render(<StageBar person={{ id: '1', name: 'Deniz' }} quality="720p" fps="30" volume={40} {...facts} />)

afterEach(() => vi.useRealTimers())

// A negative time is held at zero, 3,725,999 ms loses its last 999 ms and becomes 3,725 s, and
// hours grow to three digits.
test.each([
  [-5, '00:00:00'],
  [3_725_999, '01:02:05'],
  [360_000_000, '100:00:00'],
])('a stream that runs for %i ms shows %s', (ms, expected) => {
  expect(formatStreamElapsed(ms)).toBe(expected)
})

test('the running time continues by itself, unless it is given', () => {
  vi.useFakeTimers({ now: 10_000 })
  const { unmount } = draw({ title: 'Satranç', viewers: 3, startedAt: 9_000 })
  screen.getByText('Satranç · 3 izleyici · 00:00:01')
  unmount()
  draw({ startedAt: 9_000, elapsed: '5 dk' })
  screen.getByText('5 dk')
  expect(vi.getTimerCount()).toBe(0)
})
