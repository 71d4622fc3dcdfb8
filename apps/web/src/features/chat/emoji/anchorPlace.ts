/** The place of a popover that belongs to a part of an element, or to an element with little room around it. */
import type { LayerAlign, LayerSide } from '@kelva/ui'

export interface PartRect {
  x: number
  y: number
  width: number
  height: number
}

const PICKER = { width: 420, height: 452 }
/** Kept free beside the anchor and at the window's edge. */
const MARGIN = 8

/**
 * The place of a part inside an element, relative to it. The part itself may be removed when a row renders again; its
 * place stays.
 */
export function partRect(element: Element, part: Element | null | undefined): PartRect | undefined {
  if (!part || part === element || !element.contains(part)) return undefined
  const outer = element.getBoundingClientRect()
  const { x, y, width, height } = part.getBoundingClientRect()
  if (width === 0 && height === 0) return undefined
  return { x: x - outer.x, y: y - outer.y, width, height }
}

/** The visible rectangle of an anchor, or of a spot inside it. */
export function anchorRect(element: Element | null, part?: PartRect): DOMRect {
  if (!element) return new DOMRect()
  const outer = element.getBoundingClientRect()
  if (!part) return outer
  const inside = (value: number, from: number, to: number) => Math.min(Math.max(value, from), to)
  const left = inside(outer.x + part.x, 0, innerWidth)
  const top = inside(outer.y + part.y, 0, innerHeight)
  const right = inside(outer.x + part.x + part.width, left, innerWidth)
  const bottom = inside(outer.y + part.y + part.height, top, innerHeight)
  return new DOMRect(left, top, right - left, bottom - top)
}

/** The side with room for the whole picker, or else with the most room. */
export function roomiestSide(anchor: DOMRect): { side: LayerSide; align: LayerAlign } {
  const beside = (room: number) => Math.min(room, innerWidth - 2 * MARGIN) >= PICKER.width
  const fullHeight = innerHeight - 2 * MARGIN
  const places = [
    { side: 'top', align: 'end', room: anchor.top - 2 * MARGIN },
    { side: 'bottom', align: 'end', room: innerHeight - anchor.bottom - 2 * MARGIN },
    { side: 'left', align: 'start', room: beside(anchor.left - 2 * MARGIN) ? fullHeight : -1 },
    { side: 'right', align: 'start', room: beside(innerWidth - anchor.right - 2 * MARGIN) ? fullHeight : -1 },
  ] as const
  const fitting = places.find(({ room }) => room >= PICKER.height)
  return fitting ?? places.reduce((best, place) => (place.room > best.room ? place : best))
}
