/*
 * Renders a section that rests in one of four corners of its area, and turns pointer and key
 * events into a new corner or a new width. Pointer positions pass through `toArea` into the area's
 * own pixels; the current press lives in a ref, while `dragged` holds the place to draw until the
 * release. Letting go after a drag picks the nearest corner, and `cornerPoint` then gives the
 * resting place. Corner and width may belong to the owner: the panel then only reports what is
 * wanted and moves once the new props arrive. `useMeasures` supplies the sizes that these
 * calculations need.
 */
import {
  type CSSProperties,
  type KeyboardEvent,
  type PointerEvent,
  type ReactNode,
  useId,
  useLayoutEffect,
  useRef,
  useState,
} from 'react'
import { isFromNestedControl } from '../../clickableRow'
import { joinClassNames } from '../../joinClassNames'
import { useUiText } from '../../locale'
import {
  cornerForKey,
  cornerPoint,
  growthForKey,
  isLeftCorner,
  keepInside,
  nearestCorner,
  PIP_DRAG_THRESHOLD,
  type PipCorner,
  type Point,
  type Size,
} from './placement'
import './MiniStream.css'

const MARGIN = 16
const WIDTHS = { min: 240, max: 640 }
/**
 * Used until a real measurement arrives, so that the first render has something to calculate with.
 * With a margin of 16 the bottom-right corner is then at x 1280 - 320 - 16 = 944 and y 800 - 228 -
 * 16 = 556.
 */
const UNMEASURED = { area: { width: 1280, height: 800 }, panel: { width: 320, height: 228 } }

export interface FloatingPanelProps {
  /** The corner, when the owner keeps it. */
  position?: PipCorner
  /**
   * Read on mount only; a later change does not move the panel.
   */
  defaultPosition?: PipCorner
  onPositionChange?: (corner: PipCorner) => void
  /** The distance from the edges, in px. */
  margin?: number
  /** Together with `onWidthChange` it gives the panel a grip. */
  width?: number
  /**
   * Gets a width that is already rounded and within the limits. The panel keeps its old width
   * until the owner passes the new one back.
   */
  onWidthChange?: (width: number) => void
  minWidth?: number
  maxWidth?: number
}

interface Press {
  pointerId: number
  start: Point
  /** Where in the panel it was taken hold of. */
  grip: Point
  /**
   * Noted when the press begins, because pointer capture makes the section the target of the later
   * events.
   */
  isOnPicture: boolean
  /** Where the panel has been dragged; null while the press may still be a click. */
  at: Point | null
}

interface OwnProps {
  onPictureClick?: () => void
  className?: string
  style?: CSSProperties
  children: ReactNode
}

/** Hovers over the page in one of its corners. It is moved by dragging or with the arrow keys. */
export function FloatingPanel({
  position,
  defaultPosition = 'bottom-right',
  onPositionChange,
  margin = MARGIN,
  width,
  onWidthChange,
  minWidth = WIDTHS.min,
  maxWidth = WIDTHS.max,
  onPictureClick,
  className,
  style,
  children,
}: FloatingPanelProps & OwnProps) {
  const text = useUiText()
  const hintId = useId()
  const { areaRef, panelRef, area, panel, isPlaced, toArea } = useMeasures()
  const [ownCorner, setOwnCorner] = useState(defaultPosition)
  const [dragged, setDragged] = useState<Point | null>(null)
  const press = useRef<Press | null>(null)
  const corner = position ?? ownCorner

  // With a `position` from outside this only reports the wish, so a panel whose owner ignores it
  // returns to its old corner. A drop into the present corner reports nothing.
  function moveTo(next: PipCorner) {
    if (next === corner) return
    if (position === undefined) setOwnCorner(next)
    onPositionChange?.(next)
  }

  function takeHold(event: PointerEvent<HTMLElement>) {
    if (event.button !== 0 || press.current || isFromNestedControl(event)) return
    // Keeps the moves and the release coming when the pointer leaves the panel. A lost release
    // would leave `press.current` set, and `takeHold` refuses a new press while it is.
    event.currentTarget.setPointerCapture(event.pointerId)
    const { left, top } = event.currentTarget.getBoundingClientRect()
    const start = toArea(event)
    // Where it is on the screen, which may be halfway while it still glides to a corner.
    const seen = toArea({ clientX: left, clientY: top })
    press.current = {
      pointerId: event.pointerId,
      start,
      grip: { x: start.x - seen.x, y: start.y - seen.y },
      isOnPicture: event.target instanceof Element && event.target.closest('.qv-pip-picture') !== null,
      at: null,
    }
  }
  function follow(event: PointerEvent) {
    const held = press.current
    // Also covers the case without a press: the id is then undefined and matches no pointer.
    if (held?.pointerId !== event.pointerId) return
    const { x, y } = toArea(event)
    // The threshold counts only until the drag begins; after that, coming back to the start is
    // still a drag. With a threshold of 4, a move by (3, 2) is about 3.6 and ignored, one by (3,
    // 3) is about 4.2 and drags.
    if (!held.at && Math.hypot(x - held.start.x, y - held.start.y) < PIP_DRAG_THRESHOLD) return
    held.at = keepInside({ x: x - held.grip.x, y: y - held.grip.y }, area, panel)
    setDragged(held.at)
  }
  // A drag settles in a corner even when the browser cancels the pointer, but only a real release
  // may count as a click.
  function letGo(event: PointerEvent, isClick: boolean) {
    const held = press.current
    if (held?.pointerId !== event.pointerId) return
    press.current = null
    setDragged(null)
    if (held.at) moveTo(nearestCorner(held.at, area, panel))
    else if (isClick && held.isOnPicture) onPictureClick?.()
  }
  function moveByKey(event: KeyboardEvent) {
    // Keys from elements inside the panel bubble up to here too. They are left alone, since the
    // grip uses the same arrows for the width.
    const next = event.target === event.currentTarget ? cornerForKey(event.key, corner) : undefined
    if (!next) return
    event.preventDefault()
    moveTo(next)
  }

  // The minimum is applied last and therefore wins over a narrow area: in 240 px with margins of
  // 16 only 208 would fit, yet a minimum of 240 gives 240.
  const clampWidth = (wanted: number) =>
    Math.round(Math.max(minWidth, Math.min(wanted, maxWidth, area.width - 2 * margin)))
  const { x, y } = dragged ?? cornerPoint(corner, area, panel, margin)
  return (
    <div ref={areaRef} className="qv-pip-area">
      <section
        ref={panelRef}
        aria-label={text('voice.pip.label')}
        aria-describedby={hintId}
        // biome-ignore lint/a11y/noNoninteractiveTabindex: the arrow keys move it
        tabIndex={0}
        data-corner={corner}
        className={joinClassNames('qv-pip--floating', dragged && 'is-dragging', !isPlaced && 'is-placing', className)}
        style={{
          ...style,
          width: width === undefined ? undefined : clampWidth(width),
          transform: `translate(${Math.round(x)}px, ${Math.round(y)}px)`,
        }}
        onPointerDown={takeHold}
        onPointerMove={follow}
        onPointerUp={(event) => letGo(event, true)}
        onPointerCancel={(event) => letGo(event, false)}
        onKeyDown={moveByKey}
      >
        {children}
        <span id={hintId} hidden>
          {text('voice.pip.moveHint')}
        </span>
        {width !== undefined && onWidthChange && (
          <Grip
            corner={corner}
            width={clampWidth(width)}
            toArea={toArea}
            onResize={(wanted) => onWidthChange(clampWidth(wanted))}
          />
        )}
      </section>
    </div>
  )
}

interface GripProps {
  corner: PipCorner
  width: number
  toArea: (event: PointerEvent) => Point
  onResize: (width: number) => void
}

/**
 * Works out the wanted width and leaves the limits to `onResize`. The width it receives is already
 * clamped, so a key step starts from what is on the screen.
 */
function Grip({ corner, width, toArea, onResize }: GripProps) {
  const text = useUiText()
  // Each move is measured from the start of the press, not from the last move, so limits and
  // rounding do not add up to an offset between pointer and grip.
  const held = useRef<{ pointerId: number; x: number; width: number } | null>(null)
  const letGo = () => {
    held.current = null
  }
  return (
    <button
      type="button"
      className={joinClassNames('qv-pip-grip', isLeftCorner(corner) && 'is-right')}
      aria-label={text('voice.pip.resize')}
      title={text('voice.pip.resize')}
      onPointerDown={(event) => {
        if (event.button !== 0) return
        event.currentTarget.setPointerCapture(event.pointerId)
        held.current = { pointerId: event.pointerId, x: toArea(event).x, width }
      }}
      onPointerMove={(event) => {
        if (held.current?.pointerId !== event.pointerId) return
        const moved = toArea(event).x - held.current.x
        // The panel grows away from its corner. In a right corner, a pointer going from x 900 to
        // 860 turns a width of 320 into 360.
        onResize(held.current.width + (isLeftCorner(corner) ? moved : -moved))
      }}
      onPointerUp={letGo}
      onPointerCancel={letGo}
      onKeyDown={(event) => {
        const growth = growthForKey(event, corner)
        if (growth === undefined) return
        event.preventDefault()
        onResize(width + growth)
      }}
    />
  )
}

/** The sizes of the panel and of the area below it, in the panel's own pixels: both follow the zoom. */
function useMeasures() {
  const areaRef = useRef<HTMLDivElement>(null)
  const panelRef = useRef<HTMLElement>(null)
  const [sizes, setSizes] = useState<{ area: Size; panel: Size }>(UNMEASURED)
  // The panel has to appear in its corner, not glide there.
  const [isPlaced, setIsPlaced] = useState(false)

  // Runs before the browser paints, so the assumed sizes need not be seen.
  useLayoutEffect(() => {
    const [area, panel] = [areaRef.current!, panelRef.current!]
    const measure = () => {
      // An element that is not laid out has no width; the last known sizes are kept then.
      if (panel.offsetWidth === 0) return
      setSizes({
        area: { width: area.offsetWidth, height: area.offsetHeight },
        panel: { width: panel.offsetWidth, height: panel.offsetHeight },
      })
    }
    measure()
    const observer = new ResizeObserver(measure)
    observer.observe(area)
    observer.observe(panel)
    const frame = requestAnimationFrame(() => setIsPlaced(true))
    return () => {
      observer.disconnect()
      cancelAnimationFrame(frame)
    }
  }, [])

  function toArea({ clientX, clientY }: Pick<PointerEvent, 'clientX' | 'clientY'>): Point {
    const rect = areaRef.current!.getBoundingClientRect()
    // Screen pixels per own pixel: 1600 on the screen for an `offsetWidth` of 1280 is 1.25, so
    // 1000 px from the left edge become 800. Without layout, 0 / 0 is NaN and 1 takes its place.
    const zoom = rect.width / areaRef.current!.offsetWidth || 1
    return { x: (clientX - rect.left) / zoom, y: (clientY - rect.top) / zoom }
  }
  return { areaRef, panelRef, ...sizes, isPlaced, toArea }
}
