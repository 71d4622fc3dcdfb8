/*
 * Replaces the browser's `IntersectionObserver` with one that the test triggers by hand, since
 * what is near depends on a layout that the test makes up. `scrollTo` reports a made-up position
 * to a gap, and `drawn` reads back the row numbers from the buttons.
 */
import { act, render, screen } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { NearRows } from './NearRows'

const ROW_PX = 10
const WINDOW_PX = 50

/**
 * The gaps being observed, each with its callback. A disconnected gap is removed, so the first key
 * belongs to a gap still in use.
 */
let gaps = new Map<Element, IntersectionObserverCallback>()

beforeEach(() => {
  gaps = new Map()
  vi.stubGlobal(
    'IntersectionObserver',
    class {
      private element?: Element
      constructor(private readonly callback: IntersectionObserverCallback) {}
      observe(element: Element) {
        this.element = element
        gaps.set(element, this.callback)
      }
      disconnect() {
        gaps.delete(this.element!)
      }
    },
  )
})
afterEach(() => vi.unstubAllGlobals())

/** Scrolls to a row in the gap that begins with row `first`. */
function scrollTo(row: number, gap: Element, first: number, rows: number) {
  // For row 500 in a gap from row 20 the top is (20 - 500) * 10 = -4800, which puts that row at
  // the window's upper edge.
  const entry = {
    isIntersecting: true,
    boundingClientRect: { top: (first - row) * ROW_PX, height: rows * ROW_PX },
    rootBounds: { top: 0, bottom: WINDOW_PX },
  }
  act(() => gaps.get(gap)!([entry as IntersectionObserverEntry], {} as IntersectionObserver))
}

const names = Array.from({ length: 1000 }, (_, index) => `row ${index}`)
const drawn = () => screen.getAllByRole('button').map((row) => Number(row.textContent?.slice(4)))

test('a long list draws what is near, its two ends and the row with the focus', () => {
  render(
    <div>
      <NearRows
        items={names}
        itemKey={String}
        opening={20}
        renderItem={(name) => (
          <button type="button" key={name}>
            {name}
          </button>
        )}
      />
    </div>,
  )
  expect(drawn()).toEqual([...Array(20).keys(), 999])

  const held = screen.getByRole('button', { name: 'row 7' })
  // The focus has to be set before scrolling: the list looks for the focused row when a gap
  // reports.
  held.focus()
  scrollTo(500, [...gaps.keys()][0]!, 20, 979)
  const rows = drawn()
  expect(rows.slice(0, 2)).toEqual([0, 7])
  expect(rows).toContain(500)
  expect(rows).toContain(505)
  expect(rows.at(-1)).toBe(999)
  // The window covers rows 500 to 505; with 8 spare rows on either side and rows 0, 7 and 999 that
  // makes about 24.
  expect(rows.length).toBeLessThan(40)
  expect(document.activeElement).toBe(held)
})
