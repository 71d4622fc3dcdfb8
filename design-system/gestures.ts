import { type PointerEvent as ReactPointerEvent, useEffect, useMemo, useRef } from 'react'
import { isOwnEvent } from './ownEvent'

const FIRED_MS = 600
/** A finger that rested this long before it lifted was not flicking. */
const REST_MS = 100

export interface GesturePointer {
  clientX: number
  clientY: number
  pointerId?: number
  pointerType?: string
  target?: EventTarget | null
  /** The time of the event. A busy page gets it later. */
  timeStamp?: number
}

export interface GestureTimers {
  set(run: () => void, ms: number): unknown
  clear(handle: unknown): void
}

export const defaultTimers: GestureTimers = {
  set: (run, ms) => setTimeout(run, ms),
  clear: (handle) => clearTimeout(handle as ReturnType<typeof setTimeout>),
}

export interface LongPressOptions {
  /** How long the pointer must stay down, in ms. */
  delay?: number
  /** How far it may move meanwhile, in px. */
  tolerance?: number
  pointerTypes?: readonly string[]
  timers?: GestureTimers
  onStart?(start: GesturePointer): void
  onLongPress(start: GesturePointer): void
  onCancel?(): void
}

export interface LongPress {
  down(event: GesturePointer): void
  move(event: GesturePointer): void
  up(): void
  cancel(): void
  readonly fired: boolean
  consumeClick(): boolean
}

const isOtherPointer = (a: number | undefined, b: number | undefined) => a !== undefined && b !== undefined && a !== b

const accepts = (types: readonly string[], event: GesturePointer) =>
  !event.pointerType || types.includes(event.pointerType)

/** Recognises a press held in place; the caller feeds it pointer events. */
export function createLongPress({
  delay = 500,
  tolerance = 10,
  pointerTypes = ['touch', 'pen'],
  timers = defaultTimers,
  onStart,
  onLongPress,
  onCancel,
}: LongPressOptions): LongPress {
  let start: GesturePointer | null = null
  let pressTimer: unknown = null
  let fired = false
  let firedTimer: unknown = null

  const forgetPress = () => {
    if (pressTimer !== null) timers.clear(pressTimer)
    pressTimer = null
    start = null
  }

  const clearFired = () => {
    if (firedTimer !== null) timers.clear(firedTimer)
    firedTimer = null
    fired = false
  }

  const fire = () => {
    const record = start
    pressTimer = null
    start = null
    if (!record) return
    clearFired()
    fired = true
    firedTimer = timers.set(clearFired, FIRED_MS)
    onLongPress(record)
  }

  const abandon = () => {
    if (!start) return
    forgetPress()
    onCancel?.()
  }

  return {
    down(event) {
      if (!accepts(pointerTypes, event)) return
      forgetPress()
      const { clientX, clientY, pointerId, pointerType, target } = event
      start = { clientX, clientY, pointerId, pointerType, target }
      onStart?.(start)
      pressTimer = timers.set(fire, delay)
    },
    move(event) {
      if (!start || isOtherPointer(event.pointerId, start.pointerId)) return
      if (Math.hypot(event.clientX - start.clientX, event.clientY - start.clientY) > tolerance) abandon()
    },
    up: abandon,
    cancel: abandon,
    get fired() {
      return fired
    },
    /** True once for the click that ends a long press, which must not also activate the element. */
    consumeClick() {
      const consumed = fired
      if (consumed) clearFired()
      return consumed
    },
  }
}

export type SwipeSense = 1 | -1

export interface SwipeOptions {
  axis: 'x' | 'y'
  /** 1 towards larger coordinates, -1 towards smaller ones; both when absent. */
  direction?: SwipeSense
  /** The offset in px from which a release commits. */
  threshold?: number
  /** The speed in px per ms from which a shorter release still commits. */
  flickVelocity?: number
  /** The distance in px before the gesture is decided. */
  slop?: number
  pointerTypes?: readonly string[]
  now?(): number
  onStart?(start: GesturePointer): void
  onMove?(offset: number): void
  onEnd?(committed: boolean, offset: number, sense: SwipeSense): void
}

export interface Swipe {
  down(event: GesturePointer): void
  /** True while the move belongs to a decided gesture, so that the caller may capture the pointer. */
  move(event: GesturePointer): boolean
  up(event?: GesturePointer): void
  cancel(): void
  readonly active: boolean
}

interface Sample {
  offset: number
  time: number
}

const clock = () => (typeof performance === 'undefined' ? Date.now() : performance.now())

/** Recognises a swipe along one axis; the caller feeds it pointer events. */
export function createSwipe({
  axis,
  direction,
  threshold = 64,
  flickVelocity = 0.5,
  slop = 8,
  pointerTypes = ['touch', 'pen', 'mouse'],
  now = clock,
  onStart,
  onMove,
  onEnd,
}: SwipeOptions): Swipe {
  let origin: { x: number; y: number; pointerId?: number } | null = null
  let active = false
  let previous: Sample = { offset: 0, time: 0 }
  let last: Sample = previous

  const timeOf = (event?: GesturePointer) => event?.timeStamp ?? now()

  const clamp = (offset: number) => {
    if (direction === 1) return Math.max(0, offset)
    return direction === -1 ? Math.min(0, offset) : offset
  }

  const forget = () => {
    origin = null
    active = false
  }

  const isForeign = (event?: GesturePointer) => isOtherPointer(event?.pointerId, origin?.pointerId)

  const move = (event: GesturePointer): boolean => {
    if (!origin || isForeign(event)) return false
    const dx = event.clientX - origin.x
    const dy = event.clientY - origin.y
    const offset = axis === 'x' ? dx : dy
    const cross = axis === 'x' ? dy : dx
    if (!active) {
      if (Math.max(Math.abs(offset), Math.abs(cross)) < slop) return false
      if (Math.abs(cross) > Math.abs(offset) || (direction && Math.sign(offset) !== direction)) {
        forget()
        return false
      }
      active = true
      const { clientX, clientY, pointerId, pointerType } = event
      onStart?.({ clientX, clientY, pointerId, pointerType })
    }
    const clamped = clamp(offset)
    // Fingers mostly lift where they were last. That is no movement, so it must not lower the speed.
    if (clamped !== last.offset) {
      previous = last
      last = { offset: clamped, time: timeOf(event) }
    }
    onMove?.(clamped)
    return true
  }

  const cancel = () => {
    const wasActive = active
    forget()
    if (wasActive) onEnd?.(false, last.offset, direction ?? 1)
  }

  return {
    down(event) {
      if (!accepts(pointerTypes, event)) return
      // A second finger must not take over a running gesture: its end would never be reported.
      if (active && isForeign(event)) return
      cancel()
      origin = { x: event.clientX, y: event.clientY, pointerId: event.pointerId }
      previous = { offset: 0, time: timeOf(event) }
      last = previous
    },
    move,
    up(event) {
      if (!origin || isForeign(event)) return
      if (!active) return forget()
      if (event) move(event)
      const isResting = timeOf(event) - last.time > REST_MS
      const velocity = isResting ? 0 : (last.offset - previous.offset) / Math.max(1, last.time - previous.time)
      const sense: SwipeSense = direction ?? (last.offset >= 0 ? 1 : -1)
      const way = Math.abs(last.offset)
      const flicked = Math.sign(velocity) === sense && Math.abs(velocity) >= flickVelocity && way > slop
      forget()
      onEnd?.(way >= threshold || flicked, last.offset, sense)
    },
    cancel,
    get active() {
      return active
    },
  }
}

export interface UseSwipeOptions extends SwipeOptions {
  enabled?: boolean
}

export interface SwipeHandlers {
  onPointerDown?(event: ReactPointerEvent): void
  onPointerMove?(event: ReactPointerEvent): void
  onPointerUp?(event: ReactPointerEvent): void
  onPointerCancel?(event: ReactPointerEvent): void
  onLostPointerCapture?(event: ReactPointerEvent): void
}

const NO_HANDLERS: SwipeHandlers = {}

/** What follows the pointer itself. */
const DRAGGED_CONTROLS = 'input, textarea, [role="slider"]'

/** Whether a press may begin a swipe: not in a layer opened from within the element, nor on a control that is dragged. */
const isFree = (event: ReactPointerEvent) =>
  isOwnEvent(event) && !(event.target instanceof Element && event.target.closest(DRAGGED_CONTROLS))

function capturePointer(event: ReactPointerEvent) {
  const element = event.currentTarget as Partial<Element>
  if (!element.setPointerCapture || element.hasPointerCapture?.(event.pointerId)) return
  try {
    element.setPointerCapture(event.pointerId)
  } catch {
    // The pointer has just gone; the swipe then ends with its cancel event.
  }
}

/** Pointer handlers to spread on an element that can be swiped. Give the element a fitting `touch-action`. */
export function useSwipe({ enabled = true, ...options }: UseSwipeOptions): SwipeHandlers {
  const latest = useRef(options)
  latest.current = options
  const { axis, direction, threshold } = options

  const swipe = useMemo(() => {
    const { flickVelocity, slop, pointerTypes, now } = latest.current
    return createSwipe({
      axis,
      direction,
      threshold,
      flickVelocity,
      slop,
      pointerTypes,
      now,
      onStart: (start) => latest.current.onStart?.(start),
      onMove: (offset) => latest.current.onMove?.(offset),
      onEnd: (committed, offset, sense) => latest.current.onEnd?.(committed, offset, sense),
    })
  }, [axis, direction, threshold])

  // A gesture that loses its recogniser or its element half-way still has to end for its caller.
  useEffect(() => {
    if (enabled) return () => swipe.cancel()
  }, [swipe, enabled])

  return useMemo(() => {
    if (!enabled) return NO_HANDLERS
    return {
      onPointerDown(event) {
        if (isFree(event)) swipe.down(event)
      },
      onPointerMove: (event) => {
        if (swipe.move(event)) capturePointer(event)
      },
      onPointerUp: (event) => swipe.up(event),
      onPointerCancel: () => swipe.cancel(),
      onLostPointerCapture: (event) => {
        if (event.target === event.currentTarget && swipe.active) swipe.cancel()
      },
    }
  }, [swipe, enabled])
}
