/*
 * Shows an image behind a fixed frame and reports the visible part in the image's own pixels.
 * Drags, wheel, keys, buttons and slider end in `zoomBy` or `moveBy`, which pass the current view
 * to the pure functions of cropGeometry; those keep the image covering the frame. Only the
 * measured size and the view are state: the scale is derived while rendering, and an effect
 * computes the rectangle for `onChange`. Until the load event has supplied a natural size, moving
 * and zooming do nothing.
 */
import { IconButton, joinClassNames, Skeleton, Slider, useUiText } from '@kelva/ui'
import { type KeyboardEvent, type PointerEvent, useEffect, useId, useMemo, useRef, useState } from 'react'
import { percentText } from '../../../core/texts/i18n'
import { zoomOf } from '../../../shell/parts/zoomOf'
import {
  type CropView,
  centredView,
  computeCropRect,
  cropScale,
  type ImageRect,
  MAX_ZOOM,
  MIN_ZOOM,
  movedBy,
  type Size,
  zoomedTo,
} from './cropGeometry'
import './crop.css'

/**
 * The wheel multiplies while keys and buttons add: one wheel step goes from 1 to 1.08 but from 3
 * to 3.24, whereas a button adds 0.25 at either.
 */
const WHEEL_FACTOR = 1.08
const KEY_ZOOM = 0.1
const BUTTON_ZOOM = 0.25
const KEY_MOVE_PX = 8
const FAR_KEY_MOVE_PX = 40

/** The movement of the image: opposite to the arrow, as if the frame moved. */
const MOVES: Partial<Record<string, readonly [x: number, y: number]>> = {
  ArrowLeft: [1, 0],
  ArrowRight: [-1, 0],
  ArrowUp: [0, 1],
  ArrowDown: [0, -1],
}
/**
 * Both characters of a key are listed where a layout pairs `+` with `=` and `-` with `_`, so Shift
 * makes no difference there.
 */
const ZOOMS: Partial<Record<string, number>> = { '+': KEY_ZOOM, '=': KEY_ZOOM, '-': -KEY_ZOOM, _: -KEY_ZOOM }

interface ImageCropperProps {
  src: string
  /** Width divided by height. */
  aspect: number
  frameWidth?: number
  /**
   * Only changes the frame's class; the reported part is a rectangle for both shapes.
   */
  shape?: 'rect' | 'round'
  /** Called after loading and after every change with the visible part of the image. */
  onChange: (rect: ImageRect) => void
  /** Called when the browser cannot show the image. */
  onError?: () => void
  /** The accessible name of the frame. */
  label?: string
  className?: string
}

/** An image that can be moved and zoomed behind a frame. */
export function ImageCropper({
  src,
  aspect,
  frameWidth = 320,
  shape = 'rect',
  onChange,
  onError,
  label,
  className,
}: ImageCropperProps) {
  const text = useUiText()
  const hintId = useId()
  // Memoized because the effect below depends on it: a new object at each render would call
  // `onChange` after each render, and a parent that stores the result would render again without
  // end. A width of 320 at an aspect of 2.5 gives a height of 128.
  const frame = useMemo(() => ({ width: frameWidth, height: Math.round(frameWidth / aspect) }), [frameWidth, aspect])
  const [measured, setMeasured] = useState<{ src: string; size: Size } | null>(null)
  // A size counts only for the address it was measured from. When `src` changes, this is null in
  // the same render, so the old size is never applied to the new image.
  const image = measured?.src === src ? measured.size : null
  const [view, setView] = useState<CropView>({ zoom: MIN_ZOOM, offset: { x: 0, y: 0 } })
  const scale = image && cropScale(image, frame, view.zoom)

  // Kept in a ref so that a parent may pass a new function at each render without setting off the
  // effect.
  const latestChange = useRef(onChange)
  latestChange.current = onChange
  useEffect(() => {
    if (image && scale) latestChange.current(computeCropRect(image, frame, scale, view.offset))
  }, [image, scale, view.offset, frame])

  // The updater form lets several events before the next render build on each other instead of
  // starting from the same old zoom.
  const zoomBy = (next: (zoom: number) => number) => {
    if (image) setView((now) => zoomedTo(image, frame, now, next(now.zoom)))
  }
  const moveBy = (x: number, y: number) => {
    if (image) setView((now) => movedBy(image, frame, now, x, y))
  }

  const box = useRef<HTMLDivElement>(null)
  // The wheel listener is attached once and would otherwise keep the first render's `zoomBy`, for
  // which no image was loaded yet.
  const latestZoomBy = useRef(zoomBy)
  latestZoomBy.current = zoomBy
  useEffect(() => {
    // React's own wheel handlers cannot prevent the page from scrolling.
    const onWheel = (event: WheelEvent) => {
      event.preventDefault()
      // Only the sign of `deltaY` is used, not its size.
      latestZoomBy.current((zoom) => (event.deltaY < 0 ? zoom * WHEEL_FACTOR : zoom / WHEEL_FACTOR))
    }
    const element = box.current
    element?.addEventListener('wheel', onWheel, { passive: false })
    return () => element?.removeEventListener('wheel', onWheel)
  }, [])

  const drag = useRef<{ pointerId: number; x: number; y: number } | null>(null)
  function onPointerDown(event: PointerEvent<HTMLDivElement>) {
    // One pointer drags at a time: a second finger or another mouse button is ignored until the
    // first has ended.
    if (!image || drag.current || event.button !== 0) return
    // With the capture, moves and the release still arrive here when the pointer leaves the frame.
    event.currentTarget.setPointerCapture(event.pointerId)
    drag.current = { pointerId: event.pointerId, x: event.clientX, y: event.clientY }
  }
  function onPointerMove({ pointerId, clientX, clientY }: PointerEvent) {
    const from = drag.current
    // Without a drag the left side is undefined, so mere hovering ends here too.
    if (from?.pointerId !== pointerId) return
    // The start moves along with the pointer, since `moveBy` adds each distance to the offset
    // already reached.
    drag.current = { pointerId, x: clientX, y: clientY }
    const zoom = zoomOf(box.current)
    // If `zoomOf` gives 1.25, a pointer travel of 50 moves the image by 40.
    moveBy((clientX - from.x) / zoom, (clientY - from.y) / zoom)
  }
  function onPointerEnd({ pointerId }: PointerEvent) {
    if (drag.current?.pointerId === pointerId) drag.current = null
  }

  function onKeyDown(event: KeyboardEvent) {
    const move = MOVES[event.key]
    const zoom = ZOOMS[event.key]
    // Other keys, such as Tab, keep their usual effect.
    if (!move && !zoom) return
    event.preventDefault()
    if (zoom) zoomBy((now) => now + zoom)
    if (move) {
      const distance = event.shiftKey ? FAR_KEY_MOVE_PX : KEY_MOVE_PX
      // ArrowRight with Shift gives -1 * 40, so the image goes 40 pixels to the left.
      moveBy(move[0] * distance, move[1] * distance)
    }
  }

  return (
    <div className={joinClassNames('crop', className)}>
      <div
        ref={box}
        className={joinClassNames('crop-frame', shape === 'round' && 'is-round')}
        style={frame}
        role="group"
        // biome-ignore lint/a11y/noNoninteractiveTabindex: the arrow keys move the image
        tabIndex={0}
        aria-label={label ?? text('crop.frame')}
        aria-describedby={hintId}
        onKeyDown={onKeyDown}
        onPointerDown={onPointerDown}
        onPointerMove={onPointerMove}
        onPointerUp={onPointerEnd}
        onPointerCancel={onPointerEnd}
      >
        {!image && <Skeleton w="100%" h="100%" r={0} />}
        <img
          src={src}
          alt=""
          draggable={false}
          style={
            image && scale
              ? {
                  width: image.width * scale,
                  height: image.height * scale,
                  transform: `translate(${view.offset.x}px, ${view.offset.y}px)`,
                }
              : { visibility: 'hidden', width: frame.width, height: frame.height }
          }
          onError={onError}
          onLoad={({ currentTarget: { naturalWidth, naturalHeight } }) => {
            // Vector images without a size of their own cannot be cropped.
            if (!naturalWidth || !naturalHeight) return onError?.()
            const size = { width: naturalWidth, height: naturalHeight }
            // Size and view are set together, so the new image is first drawn already centred.
            setMeasured({ src, size })
            setView(centredView(size, frame))
          }}
        />
        <span className="crop-guide" aria-hidden="true" />
      </div>
      <div className="crop-zoom">
        <IconButton
          icon="minimize"
          label={text('crop.zoomOut')}
          disabled={!image || view.zoom <= MIN_ZOOM}
          onClick={() => zoomBy((zoom) => zoom - BUTTON_ZOOM)}
        />
        <Slider
          label={text('crop.zoom')}
          min={MIN_ZOOM * 100}
          max={MAX_ZOOM * 100}
          step={5}
          width="100%"
          disabled={!image}
          value={Math.round(view.zoom * 100)}
          format={percentText}
          onValueChange={(value) => zoomBy(() => value / 100)}
        />
        <IconButton
          icon="plus"
          label={text('crop.zoomIn')}
          disabled={!image || view.zoom >= MAX_ZOOM}
          onClick={() => zoomBy((zoom) => zoom + BUTTON_ZOOM)}
        />
      </div>
      <p id={hintId} className="crop-hint">
        {text('crop.hint')}
      </p>
    </div>
  )
}
