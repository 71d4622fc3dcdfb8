import {
  type CSSProperties,
  type ReactNode,
  type RefObject,
  useCallback,
  useEffect,
  useLayoutEffect,
  useRef,
  useState,
} from 'react'
import './NearRows.css'

/** How far beyond its scroller's edges a row still counts as near, as a share of the scroller's height. */
const MARGIN = '100%'
const SPARE_ROWS = 8

export interface NearRowsProps<Item> {
  items: readonly Item[]
  itemKey: (item: Item) => string
  /** Draws a row as one element with the item's key. */
  renderItem: (item: Item, index: number) => ReactNode
  /** How many rows are drawn at once, before it is known which of them are near. */
  opening: number
  /** The element of a gap; a table's body may hold nothing but rows. */
  gap?: 'div' | 'tr'
}

interface Range {
  from: number
  to: number
}

/**
 * The rows of a long list that are near the window, with gaps instead of the others. Put it directly into the list's
 * element, whose `--qv-row-height` is the least height of a row. The first row, the last one and the focused one are
 * always rendered, so that the keyboard can enter the list and move through it.
 */
export function NearRows<Item>({ items, itemKey, renderItem, opening, gap = 'div' }: NearRowsProps<Item>) {
  const [near, setNear] = useState<Range>({ from: 0, to: opening })
  const [focusedKey, setFocusedKey] = useState<string | null>(null)
  const focused = focusedKey === null ? -1 : items.findIndex((item) => itemKey(item) === focusedKey)
  const drawn = drawnRows(items.length, near, focused)

  const scroller = useRef<HTMLElement | null>(null)
  const latest = useRef({ items, itemKey, drawn })
  useLayoutEffect(() => {
    latest.current = { items, itemKey, drawn }
  })
  const comeNear = useCallback((range: Range, list: HTMLElement) => {
    const { items, itemKey, drawn } = latest.current
    const rows = [...list.children].filter((child) => !child.classList.contains('qv-rowgap'))
    const holding = drawn[rows.findIndex((row) => row.contains(document.activeElement))]
    setFocusedKey(holding === undefined ? null : itemKey(items[holding]!))
    setNear(range)
  }, [])

  return drawn.flatMap((index, place) => {
    const first = place === 0 ? 0 : drawn[place - 1]! + 1
    const row = renderItem(items[index]!, index)
    if (first === index) return [row]
    const key = `gap ${itemKey(items[index]!)}`
    return [<Gap key={key} as={gap} first={first} rows={index - first} scroller={scroller} onNear={comeNear} />, row]
  })
}

function drawnRows(count: number, { from, to }: Range, focused: number): number[] {
  const rows = new Set<number>()
  for (let index = Math.max(0, from); index < Math.min(to, count); index++) rows.add(index)
  if (count > 0) rows.add(0).add(count - 1)
  if (focused >= 0) rows.add(focused)
  return [...rows].sort((a, b) => a - b)
}

interface GapProps {
  as: 'div' | 'tr'
  first: number
  rows: number
  /** The element that scrolls the list, once a gap has found it: looking for it makes the browser compute styles. */
  scroller: RefObject<HTMLElement | null>
  onNear: (range: Range, list: HTMLElement) => void
}

/** Keeps the room of rows that are not rendered, and reports when some of them should be. */
function Gap({ as: Element, first, rows, scroller, onNear }: GapProps) {
  const ref = useRef<HTMLElement>(null)
  useEffect(() => {
    const gap = ref.current!
    scroller.current ??= scrollerOf(gap)
    const observer = new IntersectionObserver(
      ([entry]) => {
        if (!entry?.isIntersecting || !entry.rootBounds) return
        const { top, height } = entry.boundingClientRect
        const rowAt = (y: number) => first + ((y - top) / height) * rows
        const from = Math.floor(rowAt(entry.rootBounds.top)) - SPARE_ROWS
        const to = Math.ceil(rowAt(entry.rootBounds.bottom)) + SPARE_ROWS
        onNear({ from, to }, gap.parentElement!)
      },
      { root: scroller.current, rootMargin: `${MARGIN} 0px` },
    )
    observer.observe(gap)
    return () => observer.disconnect()
  }, [first, rows, scroller, onNear])
  return (
    <Element
      ref={ref as RefObject<never>}
      className="qv-rowgap"
      role="none"
      style={{ '--qv-rows': rows } as CSSProperties}
    />
  )
}

function scrollerOf(element: HTMLElement): HTMLElement | null {
  let parent = element.parentElement
  while (parent && !/auto|scroll/.test(getComputedStyle(parent).overflowY)) parent = parent.parentElement
  return parent
}
