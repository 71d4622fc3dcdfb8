import type { ComponentPropsWithRef, CSSProperties, ReactNode, Ref } from 'react'
import { type ContextProp, Virtuoso, type VirtuosoHandle } from 'react-virtuoso'
import { joinClassNames } from '../../joinClassNames'
import { useReducedMotion } from '../ThemeProvider/ThemeProvider'
import './ChatScroller.css'

/** Rows stay drawn this far beyond the view, in pixels; the reader mostly scrolls up. */
const DRAWN_BEYOND = { top: 600, bottom: 300 }

export type ChatScrollerHandle = VirtuosoHandle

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
  atBottomStateChange?: (atBottom: boolean) => void
  /** How far from the end, in pixels, still counts as the bottom. */
  atBottomThreshold?: number
  /** Where the list opens; `null` for the top. Read once: give the scroller a new key to open it anew. */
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

interface Surroundings {
  label: string
  loading: boolean
  header: ReactNode
  footer: ReactNode
}

/** A feed that opens at its end and grows at both. */
export function ChatScroller<Item>({
  items,
  itemKey,
  renderItem,
  firstItemIndex = 0,
  startReached,
  endReached,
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
  const follow = (atBottom: boolean) => atBottom && (reducedMotion ? 'auto' : 'smooth')
  return (
    <Virtuoso<Item, Surroundings>
      ref={ref}
      className={joinClassNames('qv-scroll', 'qv-chatscroll', className)}
      style={style}
      data={items}
      context={{ label, loading, header, footer }}
      components={COMPONENTS}
      firstItemIndex={firstItemIndex}
      computeItemKey={(_, item) => itemKey(item)}
      itemContent={(index, item) => <div className="qv-chatscroll-row">{renderItem(item, index - firstItemIndex)}</div>}
      alignToBottom
      {...(initialIndex !== null && {
        initialTopMostItemIndex: { index: initialIndex, align: initialIndex === 'LAST' ? 'end' : 'center' },
      })}
      followOutput={followOutput ?? follow}
      atBottomThreshold={atBottomThreshold}
      atBottomStateChange={atBottomStateChange}
      increaseViewportBy={DRAWN_BEYOND}
      startReached={() => startReached?.()}
      endReached={() => endReached?.()}
    />
  )
}

// Defined once: with new components on every render, the list would be built anew each time.
const COMPONENTS = {
  List: ({ context, ...props }: ComponentPropsWithRef<'div'> & ContextProp<Surroundings>) => (
    <div
      {...props}
      className="qv-chatscroll-list"
      role="feed"
      aria-label={context.label}
      aria-busy={context.loading || undefined}
    />
  ),
  Header: ({ context }: ContextProp<Surroundings>) => context.header,
  Footer: ({ context }: ContextProp<Surroundings>) => context.footer,
}
