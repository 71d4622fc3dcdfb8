/*
 * Checks when hints open and close, using three triggers under one provider, the last of them
 * disabled. Pointer and focus events are fired by hand on a fake clock, and `shown` lists the text
 * of each tooltip drawn, so one comparison proves both which hint is open and that no other is.
 */
import { act, fireEvent, render, screen } from '@testing-library/react'
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { preloadOverlayKit } from '../../overlayKit'
import { Tooltip } from './Tooltip'
import { TooltipProvider } from './TooltipCore'

beforeAll(() => preloadOverlayKit())
beforeEach(() => {
  vi.useFakeTimers()
  render(
    <TooltipProvider>
      <Tooltip content="Mute">
        <button type="button">a</button>
      </Tooltip>
      <Tooltip content="Deafen">
        <button type="button">b</button>
      </Tooltip>
      <Tooltip content="You may not ban them">
        <button type="button" disabled>
          blocked
        </button>
      </Tooltip>
    </TooltipProvider>,
  )
})
afterEach(() => vi.useRealTimers())

const pass = (ms: number) => act(() => vi.advanceTimersByTime(ms))
/**
 * The trigger opens on pointer moves, not on entering, and ignores those of type `touch`.
 */
const hover = (name: string, pointerType = 'mouse') => fireEvent.pointerMove(screen.getByText(name), { pointerType })
const shown = () => screen.queryAllByRole('tooltip').map((tip) => tip.textContent)

test('the first hint waits, one that follows soon opens at once and replaces it', () => {
  hover('a')
  pass(399)
  expect(shown()).toEqual([])
  pass(1)
  expect(shown()).toEqual(['Mute'])
  expect(screen.getByText('a').getAttribute('aria-describedby')).toBe(screen.getByRole('tooltip').id)
  hover('b')
  expect(shown()).toEqual(['Deafen'])

  fireEvent.blur(screen.getByText('b'))
  pass(200)
  // Without leaving, `a` would still count its first hover as handled and ignore the move, and the
  // empty list would prove nothing about the delay.
  fireEvent.pointerLeave(screen.getByText('a'))
  hover('a')
  expect(shown()).toEqual([])
})

test('touch does not open a hint, focus does unless it comes from a press', () => {
  hover('a', 'touch')
  pass(1000)
  expect(shown()).toEqual([])
  act(() => screen.getByText('a').focus())
  expect(shown()).toEqual(['Mute'])
  // No pointerup follows, so the press still counts as held when the focus arrives, while the blur
  // of `a` closes its hint.
  fireEvent.pointerDown(screen.getByText('b'))
  act(() => screen.getByText('b').focus())
  expect(shown()).toEqual([])
})

test('a tap opens the hint of an element that does nothing itself, and the next tap closes it', () => {
  const tap = (name: string) => {
    fireEvent.pointerDown(screen.getByText(name), { pointerType: 'touch' })
    fireEvent.pointerUp(screen.getByText(name), { pointerType: 'touch' })
    // Lifting a finger fires this too, and it must not undo the opening.
    fireEvent.pointerLeave(screen.getByText(name), { pointerType: 'touch' })
    fireEvent.click(screen.getByText(name))
  }
  tap('a')
  expect(shown()).toEqual([])
  tap('blocked')
  expect(shown()).toEqual(['You may not ban them'])
  // The press finds the hint open and closes it, so the release does not count as an opening tap.
  tap('blocked')
  expect(shown()).toEqual([])
})

test('scrolling what holds the trigger closes the hint, scrolling anything else does not', () => {
  act(() => screen.getByText('a').focus())
  // `b` does not contain the focused trigger, whereas the document does.
  fireEvent.scroll(screen.getByText('b'))
  expect(shown()).toEqual(['Mute'])
  fireEvent.scroll(document)
  expect(shown()).toEqual([])
})
