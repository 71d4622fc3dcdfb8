/*
 * Checks widths at the edges of the ranges, the choice of the phone layout, and that the hook
 * stays quiet while the name is unchanged.
 */
import { act, renderHook } from '@testing-library/react'
import { expect, test } from 'vitest'
import { type Breakpoint, breakpointForWidth, isMobileLayout, useBreakpoint } from './breakpoints'

test.each<[number, Breakpoint]>([
  [480, 'mobile'],
  [481, 'tablet'],
  [1023, 'tablet'],
  [1024, 'laptop'],
  [1280, 'desktop'],
  [1439, 'desktop'],
  [1440, 'wide'],
])('%i px is %s', (width, name) => {
  expect(breakpointForWidth(width)).toBe(name)
})

test('the phone layout needs a narrow window, or a medium one without a mouse', () => {
  expect([isMobileLayout('mobile', false), isMobileLayout('tablet', true)]).toEqual([true, true])
  expect([isMobileLayout('tablet', false), isMobileLayout('laptop', true)]).toEqual([false, false])
})

test('a component renders again only when the name changes', () => {
  const resize = (width: number) =>
    act(() => {
      window.innerWidth = width
      window.dispatchEvent(new Event('resize'))
    })
  // Set before the first render, so that counting starts inside the desktop range. 1400 is still
  // below 1440 and adds no render; 700 turns the name into tablet and adds one.
  resize(1300)
  let renders = 0
  const { result } = renderHook(() => {
    renders += 1
    return useBreakpoint()
  })
  resize(1400)
  expect([result.current, renders]).toEqual(['desktop', 1])
  resize(700)
  expect([result.current, renders]).toEqual(['tablet', 2])
})
