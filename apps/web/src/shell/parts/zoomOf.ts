/**
 * The zoom of the page around an element. Distances in the window, such as those of a pointer, include it; those that are
 * drawn inside of the page do not.
 */
export const zoomOf = (element: Element | null): number =>
  (element as { currentCSSZoom?: number } | null)?.currentCSSZoom ?? 1

/**
 * The style's `transform` for an element that is dragged, or makes room, by a distance in the window. Reading the zoom makes
 * the browser compute styles, so hundreds of elements at rest do not.
 */
export function shiftBy(distance: { x: number; y: number } | null, element: Element | null): string | undefined {
  if (!distance) return undefined
  const zoom = zoomOf(element)
  return `translate3d(${Math.round(distance.x / zoom)}px, ${Math.round(distance.y / zoom)}px, 0)`
}
