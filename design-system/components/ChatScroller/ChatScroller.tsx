import {
  type CSSProperties,
  type KeyboardEvent,
  type ReactNode,
  type Ref,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  useState,
} from 'react'
import { flushSync } from 'react-dom'
import { joinClassNames } from '../../joinClassNames'
import { isOwnEvent } from '../../ownEvent'
import { useReducedMotion } from '../ThemeProvider/ThemeProvider'
import { type FeedRange, type FeedTarget, FeedView, withNewRows } from './feedView'
import './ChatScroller.css'

const ASK_AGAIN_MS = 5000

export interface ChatScrollerHandle {
  /** Goes to a row by its place in `items`; the usual place of a row is the middle of the view. */
  scrollToIndex(target: FeedTarget): void
}

export interface ChatScrollerProps<Item> {
  /** Oldest first. */
  items: readonly Item[]
  itemKey: (item: Item) => string
  /** Draws a row; `index` is its place in `items`. */
  renderItem: (item: Item, index: number) => ReactNode
  /**
   * Absolute index of the first row. Lower it by the number of rows put before it, in the same update, and the view
   * keeps its place.
   */
  firstItemIndex?: number
  startReached?: () => void
  endReached?: () => void
  /** What the End key does if `items` may end before the newest row. */
  toEnd?: () => void
  atBottomStateChange?: (atBottom: boolean) => void
  /** How far from the end, in pixels, still counts as the bottom. */
  atBottomThreshold?: number
  /** Where the list opens; `null` for the top. Read once: give the scroller a new key to open it again. */
  initialIndex?: 'LAST' | number | null
  /** Whether and how to scroll when rows are added. */
  followOutput?: (atBottom: boolean) => 'smooth' | 'auto' | false
  header?: ReactNode
  footer?: ReactNode
  loading?: boolean
  label: string
  className?: string
  style?: CSSProperties
  ref?: Ref<ChatScrollerHandle>
}

/** A feed that opens at its end and grows at both. */
export function ChatScroller<Item>({
  items,
  itemKey,
  renderItem,
  firstItemIndex = 0,
  startReached,
  endReached,
  toEnd,
  atBottomStateChange,
  atBottomThreshold = 48,
  initialIndex = 'LAST',
  followOutput,
  header,
  footer,
  loading = false,
  label,
  className,
  style,
  ref,
}: ChatScrollerProps<Item>) {
  const reducedMotion = useReducedMotion()
  const end = firstItemIndex + items.length
  const [view] = useState(() => {
    const opening =
      initialIndex === null
        ? null
        : ({ index: initialIndex, align: initialIndex === 'LAST' ? 'end' : 'center' } as const)
    return new FeedView(firstItemIndex, end, opening)
  })
  const [wanted, setWanted] = useState(() => withNewRows(view.openingRange, end))
  const setRange = (range: FeedRange) => setWanted(withNewRows(range, end))
  // Rows may have been removed since the range was chosen.
  const to = Math.max(firstItemIndex, Math.min(wanted.to, end))
  const from = Math.max(firstItemIndex, Math.min(wanted.from, to))

  const scroller = useRef<HTMLDivElement>(null)
  const content = useRef<HTMLDivElement>(null)
  const lead = useRef<HTMLDivElement>(null)
  const before = useRef<HTMLDivElement>(null)
  const list = useRef<HTMLDivElement>(null)
  const after = useRef<HTMLDivElement>(null)
  useLayoutEffect(
    () =>
      view.attach({
        scroller: scroller.current!,
        content: content.current!,
        lead: lead.current!,
        header: before.current!,
        list: list.current!,
        footer: after.current!,
      }),
    [view],
  )
  useLayoutEffect(() => {
    view.update({
      first: firstItemIndex,
      end,
      range: { from, to },
      atBottomThreshold,
      follow: followOutput ?? ((atBottom) => atBottom && (reducedMotion ? 'auto' : 'smooth')),
      onRange: (range, atOnce) => (atOnce ? flushSync(() => setRange(range)) : setRange(range)),
      onAtBottom: atBottomStateChange,
    })
  })
  useImperativeHandle(ref, () => ({ scrollToIndex: (target) => view.scrollTo(target) }), [view])
  useReached(from === firstItemIndex && items.length > 0, firstItemIndex, startReached)
  useReached(to === end && items.length > 0, end, endReached)

  /** The browser would scroll to the present end, which moves when rows are rendered on the way. */
  function followEndKey(event: KeyboardEvent<HTMLElement>) {
    const { key, target, shiftKey, altKey, defaultPrevented } = event
    if (key !== 'End' || shiftKey || altKey || defaultPrevented || items.length === 0 || !isOwnEvent(event)) return
    if ((target as Element).matches('input, textarea, select, audio, video, [contenteditable]')) return
    event.preventDefault()
    if (toEnd) toEnd()
    else view.scrollTo({ index: 'LAST', align: 'end', behavior: reducedMotion ? 'auto' : 'smooth' })
  }

  return (
    <div
      ref={scroller}
      className={joinClassNames('qv-scroll', 'qv-chatscroll', className)}
      style={style}
      // biome-ignore lint/a11y/noNoninteractiveTabindex: the arrow keys scroll what has the focus
      tabIndex={0}
      onKeyDown={followEndKey}
    >
      <div ref={content} className="qv-chatscroll-content">
        <div ref={lead} aria-hidden="true" />
        <div ref={before}>{from === firstItemIndex && header}</div>
        <div
          ref={list}
          className="qv-chatscroll-list"
          // A feed without articles would be invalid.
          {...(items.length > 0 && { role: 'feed', 'aria-label': label, 'aria-busy': loading || undefined })}
        >
          {items.slice(from - firstItemIndex, to - firstItemIndex).map((item, position) => (
            <div key={itemKey(item)} className="qv-chatscroll-row">
              {renderItem(item, from - firstItemIndex + position)}
            </div>
          ))}
        </div>
        <div ref={after} style={{ height: to === end ? undefined : (end - to) * view.rowHeight }}>
          {to === end && footer}
        </div>
      </div>
    </div>
  )
}

/**
 * Runs when an end of the list comes into range, and again when rows were added there and it still is. If none come,
 * the request may have failed: the reader who waits there has no other way to repeat it.
 */
function useReached(inRange: boolean, edge: number, callback: (() => void) | undefined): void {
  const latest = useRef(callback)
  useLayoutEffect(() => {
    latest.current = callback
  })
  // biome-ignore lint/correctness/useExhaustiveDependencies: another edge is another end of the list
  useLayoutEffect(() => {
    if (!inRange) return
    latest.current?.()
    const timer = setInterval(() => latest.current?.(), ASK_AGAIN_MS)
    return () => clearInterval(timer)
  }, [inRange, edge])
}
