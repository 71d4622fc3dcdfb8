/**
 * The zoom of the page around an element. Distances in the window, such as those of a pointer, include it; those that are
 * drawn inside of the page do not.
 */
export const zoomOf = (element: Element | null): number =>
  (element as { currentCSSZoom?: number } | null)?.currentCSSZoom ?? 1
