/** The position of an image behind a frame, and the visible part of it. */

export interface Size {
  width: number
  height: number
}

/** In pixels of the image itself. */
export interface ImageRect extends Size {
  x: number
  y: number
}

/** At zoom 1 the image just covers the frame. The offset is the image's corner, relative to the frame's. */
export interface CropView {
  zoom: number
  offset: { x: number; y: number }
}

export const MIN_ZOOM = 1
export const MAX_ZOOM = 4

/** Screen pixels for one pixel of the image. */
export const cropScale = (image: Size, frame: Size, zoom: number): number =>
  Math.max(frame.width / image.width, frame.height / image.height) * zoom

const held = (value: number, min: number, max: number) => Math.min(max, Math.max(min, value))

/** The same view without a gap between image and frame. */
function covering(image: Size, frame: Size, { zoom, offset }: CropView): CropView {
  const scale = cropScale(image, frame, zoom)
  return {
    zoom,
    offset: {
      x: held(offset.x, Math.min(0, frame.width - image.width * scale), 0),
      y: held(offset.y, Math.min(0, frame.height - image.height * scale), 0),
    },
  }
}

export function centredView(image: Size, frame: Size): CropView {
  const scale = cropScale(image, frame, MIN_ZOOM)
  return {
    zoom: MIN_ZOOM,
    offset: { x: (frame.width - image.width * scale) / 2, y: (frame.height - image.height * scale) / 2 },
  }
}

export function movedBy(image: Size, frame: Size, { zoom, offset }: CropView, x: number, y: number): CropView {
  return covering(image, frame, { zoom, offset: { x: offset.x + x, y: offset.y + y } })
}

/** The point in the middle of the frame stays there. */
export function zoomedTo(image: Size, frame: Size, view: CropView, wanted: number): CropView {
  const zoom = held(Math.round(wanted * 100) / 100, MIN_ZOOM, MAX_ZOOM)
  const growth = zoom / view.zoom
  const about = (middle: number, offset: number) => middle - (middle - offset) * growth
  return covering(image, frame, {
    zoom,
    offset: { x: about(frame.width / 2, view.offset.x), y: about(frame.height / 2, view.offset.y) },
  })
}

export function computeCropRect(image: Size, frame: Size, scale: number, offset: CropView['offset']): ImageRect {
  const width = Math.round(Math.min(image.width, frame.width / scale))
  const height = Math.round(Math.min(image.height, frame.height / scale))
  // If both halves were rounded up, the part would extend beyond the image's edge.
  const place = (offset: number, room: number) => held(Math.round(-offset / scale), 0, room)
  return { x: place(offset.x, image.width - width), y: place(offset.y, image.height - height), width, height }
}

/** The size at which a part of an image is stored: never enlarged. */
export function cropOutputSize(rect: Size, aspect: number, maxWidth: number): Size {
  const width = Math.max(1, Math.round(Math.min(maxWidth, rect.width)))
  return { width, height: Math.max(1, Math.round(width / aspect)) }
}
