/** The area through which the pointer may travel from a tooltip's trigger to the tooltip without closing it. */

export interface Point {
  x: number
  y: number
}

type Box = Pick<DOMRect, 'top' | 'right' | 'bottom' | 'left'>

const PADDING_PX = 5

/** Two points a little inside the element, on either side of the place where the pointer left it. */
function paddedExit(exit: Point, from: Box): [Point, Point] {
  const top = Math.abs(from.top - exit.y)
  const bottom = Math.abs(from.bottom - exit.y)
  const right = Math.abs(from.right - exit.x)
  const left = Math.abs(from.left - exit.x)
  const nearest = Math.min(top, bottom, right, left)
  const at = (dx: number, dy: number) => ({ x: exit.x + dx * PADDING_PX, y: exit.y + dy * PADDING_PX })
  if (nearest === left) return [at(1, -1), at(1, 1)]
  if (nearest === right) return [at(-1, -1), at(-1, 1)]
  if (nearest === top) return [at(-1, 1), at(1, 1)]
  return [at(-1, -1), at(1, -1)]
}

/** One side of the hull, without its last point, which begins the other side. */
function chain(points: readonly Point[]): Point[] {
  const kept: Point[] = []
  for (const point of points) {
    while (kept.length >= 2) {
      const last = kept[kept.length - 1]!
      const before = kept[kept.length - 2]!
      const cross = (last.x - before.x) * (point.y - before.y) - (last.y - before.y) * (point.x - before.x)
      if (cross < 0) break
      kept.pop()
    }
    kept.push(point)
  }
  kept.pop()
  return kept
}

export function convexHull(points: readonly Point[]): Point[] {
  if (points.length <= 1) return [...points]
  const sorted = [...points].sort((a, b) => a.x - b.x || a.y - b.y)
  const upper = chain(sorted)
  const lower = chain(sorted.reverse())
  const [first] = upper
  if (upper.length === 1 && lower.length === 1 && first?.x === lower[0]?.x && first?.y === lower[0]?.y) return upper
  return [...upper, ...lower]
}

export function hoverCorridor(exit: Point, from: Box, to: Box): Point[] {
  return convexHull([
    ...paddedExit(exit, from),
    { x: to.left, y: to.top },
    { x: to.right, y: to.top },
    { x: to.right, y: to.bottom },
    { x: to.left, y: to.bottom },
  ])
}

export function isInside({ x, y }: Point, polygon: readonly Point[]): boolean {
  let inside = false
  for (const [index, a] of polygon.entries()) {
    const b = polygon.at(index - 1)!
    if (a.y > y !== b.y > y && x < ((b.x - a.x) * (y - a.y)) / (b.y - a.y) + a.x) inside = !inside
  }
  return inside
}
