import {
  type CSSProperties,
  type KeyboardEvent,
  type MouseEvent,
  type PointerEvent,
  useEffect,
  useLayoutEffect,
  useRef,
  useState,
} from 'react'
import { isOwnEvent } from '../../ownEvent'

/** The vertical distance in px before a press becomes a drag. */
export const RAIL_DRAG_THRESHOLD = 4

const ITEM_GAP = 10
const ITEM_HEIGHT = 44

/** The list after moving the element at `from` to `to`. */
export function moveItem<T>(list: readonly T[], from: number, to: number): T[] {
  const moved = [...list]
  const taken = moved.splice(from, 1)
  moved.splice(to, 0, ...taken)
  return moved
}

interface Press {
  id: string
  from: number
  to: number
  startY: number
  pointerId: number
  /** Distance from one item to the next, in window pixels. */
  pitch: number
  /** Window pixels per layout pixel: the whole frame can be zoomed. */
  zoom: number
  active: boolean
}

/** What the items need to know while one of them is dragged; the dragged one itself follows the pointer unseen. */
type Picture = Pick<Press, 'id' | 'from' | 'to'> & { shift: number }

function measure(first: HTMLElement | undefined, second: HTMLElement | undefined) {
  const rect = first?.getBoundingClientRect()
  const zoom = (first?.offsetHeight && rect && rect.height / first.offsetHeight) || 1
  const measured = rect && second ? second.getBoundingClientRect().top - rect.top : 0
  return { zoom, pitch: measured > 0 ? measured : (rect?.height || ITEM_HEIGHT * zoom) + ITEM_GAP * zoom }
}

interface RailReorderInput {
  /** The identifiers as displayed. */
  order: readonly string[]
  /** Whether the order can be changed at all. */
  enabled: boolean
  onMove: (order: string[]) => void
  /** Called after a move by the keyboard. */
  onKeyboardMove: (id: string, index: number) => void
}

/** Reorders items by dragging them with a mouse or pen, and by Alt with the arrow keys. */
export function useRailReorder({ order, enabled, onMove, onKeyboardMove }: RailReorderInput) {
  const items = useRef(new Map<string, HTMLButtonElement>())
  const press = useRef<Press | null>(null)
  const swallowClick = useRef(false)
  const refocus = useRef<string | null>(null)
  const [picture, setPicture] = useState<Picture | null>(null)
  const [settling, setSettling] = useState(false)

  function follow({ id, zoom }: Press, travel: number | null) {
    const item = items.current.get(id)
    if (item) item.style.translate = travel === null ? '' : `0 ${travel / zoom}px`
  }

  function end(commit: boolean) {
    const ended = press.current
    press.current = null
    if (!ended) return
    const item = items.current.get(ended.id)
    if (item?.hasPointerCapture?.(ended.pointerId)) item.releasePointerCapture(ended.pointerId)
    if (!ended.active) return
    swallowClick.current = true
    follow(ended, null)
    setSettling(true)
    setPicture(null)
    if (commit && ended.to !== ended.from) onMove(moveItem(order, ended.from, ended.to))
  }

  // For one frame the items take their new places without sliding there. Reading the layout makes the browser use that
  // state; otherwise it would compare only the states before and after, and slide nevertheless.
  useLayoutEffect(() => {
    if (!settling) return
    for (const item of items.current.values()) item.getBoundingClientRect()
    const frame = requestAnimationFrame(() => setSettling(false))
    return () => cancelAnimationFrame(frame)
  }, [settling])

  const latestEnd = useRef(end)
  latestEnd.current = end
  const dragging = picture !== null
  useEffect(() => {
    if (!dragging) return
    const onKeyDown = (event: globalThis.KeyboardEvent) => {
      if (event.key !== 'Escape') return
      event.preventDefault()
      event.stopPropagation()
      latestEnd.current(false)
    }
    window.addEventListener('keydown', onKeyDown, true)
    return () => window.removeEventListener('keydown', onKeyDown, true)
  }, [dragging])

  // Moving an element in the page takes the focus from it.
  useLayoutEffect(() => {
    if (!refocus.current) return
    items.current.get(refocus.current)?.focus()
    refocus.current = null
  })

  function shiftOf(index: number): number {
    if (!picture) return 0
    const { from, to, shift } = picture
    if (index > from && index <= to) return -shift
    return index >= to && index < from ? shift : 0
  }

  function itemProps(id: string, index: number) {
    const isDragged = picture?.id === id
    const shift = isDragged ? 0 : shiftOf(index)
    return {
      ref: (element: HTMLButtonElement | null) => {
        if (element) items.current.set(id, element)
        else items.current.delete(id)
      },
      className: isDragged ? 'is-dragging' : undefined,
      style: shift ? ({ transform: `translateY(${shift}px)` } satisfies CSSProperties) : undefined,
      ...(enabled && {
        'aria-keyshortcuts': 'Alt+ArrowUp Alt+ArrowDown',
        onPointerDown(event: PointerEvent<HTMLButtonElement>) {
          // Some browsers send no click after a captured release, so the flag can't wait for one.
          swallowClick.current = false
          if (!isOwnEvent(event) || event.button !== 0 || event.pointerType === 'touch') return
          const [first, second] = order
          press.current = {
            id,
            from: index,
            to: index,
            startY: event.clientY,
            pointerId: event.pointerId,
            ...measure(first ? items.current.get(first) : undefined, second ? items.current.get(second) : undefined),
            active: false,
          }
          event.currentTarget.setPointerCapture?.(event.pointerId)
        },
        onPointerMove(event: PointerEvent<HTMLButtonElement>) {
          const current = press.current
          if (current?.pointerId !== event.pointerId) return
          const travel = event.clientY - current.startY
          if (!current.active && Math.abs(travel) < RAIL_DRAG_THRESHOLD) return
          const wanted = current.from + Math.round(travel / current.pitch)
          const to = Math.min(Math.max(wanted, 0), order.length - 1)
          if (!current.active || to !== current.to) {
            setPicture({ id: current.id, from: current.from, to, shift: current.pitch / current.zoom })
          }
          current.active = true
          current.to = to
          follow(current, travel)
        },
        onPointerUp(event: PointerEvent<HTMLButtonElement>) {
          if (press.current?.pointerId === event.pointerId) end(true)
        },
        onPointerCancel(event: PointerEvent<HTMLButtonElement>) {
          if (press.current?.pointerId === event.pointerId) end(false)
        },
        onClickCapture(event: MouseEvent) {
          if (!swallowClick.current) return
          swallowClick.current = false
          event.preventDefault()
          event.stopPropagation()
        },
        onKeyDown(event: KeyboardEvent<HTMLButtonElement>) {
          swallowClick.current = false
          if (!event.altKey || !isOwnEvent(event) || (event.key !== 'ArrowUp' && event.key !== 'ArrowDown')) return
          event.preventDefault()
          event.stopPropagation()
          const to = index + (event.key === 'ArrowUp' ? -1 : 1)
          if (to < 0 || to >= order.length) return
          refocus.current = id
          onMove(moveItem(order, index, to))
          onKeyboardMove(id, to)
        },
      }),
    }
  }

  return { itemProps, dragging, settling }
}
