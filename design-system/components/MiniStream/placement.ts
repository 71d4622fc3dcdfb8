/** The place of a floating panel: always one of the four corners of its area. */
export const PIP_CORNERS = ['top-left', 'top-right', 'bottom-left', 'bottom-right'] as const
export type PipCorner = (typeof PIP_CORNERS)[number]

export interface Size {
  width: number
  height: number
}
export interface Point {
  x: number
  y: number
}

/** A press moves the panel from this distance on; until then it is a click. */
export const PIP_DRAG_THRESHOLD = 4
const RESIZE_STEP = 32
const LARGE_RESIZE_STEP = 80

const corner = (isTop: boolean, isLeft: boolean): PipCorner =>
  `${isTop ? 'top' : 'bottom'}-${isLeft ? 'left' : 'right'}`
export const isLeftCorner = (place: PipCorner) => place.endsWith('left')
const isTopCorner = (place: PipCorner) => place.startsWith('top')

export function cornerPoint(place: PipCorner, area: Size, panel: Size, margin: number): Point {
  return {
    x: isLeftCorner(place) ? margin : Math.max(margin, area.width - panel.width - margin),
    y: isTopCorner(place) ? margin : Math.max(margin, area.height - panel.height - margin),
  }
}

/** The nearest point where the whole panel is visible. */
export const keepInside = ({ x, y }: Point, area: Size, panel: Size): Point => ({
  x: Math.max(0, Math.min(x, area.width - panel.width)),
  y: Math.max(0, Math.min(y, area.height - panel.height)),
})

export const nearestCorner = ({ x, y }: Point, area: Size, panel: Size): PipCorner =>
  corner(y + panel.height / 2 < area.height / 2, x + panel.width / 2 < area.width / 2)

/** The corner for an arrow key; undefined for other keys. */
export function cornerForKey(key: string, from: PipCorner): PipCorner | undefined {
  if (key === 'ArrowLeft' || key === 'ArrowRight') return corner(isTopCorner(from), key === 'ArrowLeft')
  if (key === 'ArrowUp' || key === 'ArrowDown') return corner(key === 'ArrowUp', isLeftCorner(from))
}

/** By how much a key makes the panel wider; undefined for other keys. The grip is on the side away from the corner. */
export function growthForKey({ key, shiftKey }: { key: string; shiftKey: boolean }, at: PipCorner): number | undefined {
  const outwards = isLeftCorner(at) ? 'ArrowRight' : 'ArrowLeft'
  const inwards = isLeftCorner(at) ? 'ArrowLeft' : 'ArrowRight'
  const step = shiftKey ? LARGE_RESIZE_STEP : RESIZE_STEP
  if (['ArrowUp', '+', outwards].includes(key)) return step
  if (['ArrowDown', '-', inwards].includes(key)) return -step
}
