const PRESSABLE = 'button, a, [role="button"], [role="menuitem"], [role="option"]'

/**
 * Keeps the second half of a double click from what has moved under the pointer. The first half may have taken its own
 * button away, as with a row that leaves its list; the next row would be sent after it unasked. Returns the function that
 * ends this.
 */
export function stopStrayClicks(page: Document = document): () => void {
  let pressed: Element | null = null
  const watch = (event: MouseEvent) => {
    // Counts the clicks that follow each other in one place.
    if (event.detail > 1 && pressed && !pressed.isConnected) {
      event.preventDefault()
      event.stopPropagation()
    } else pressed = event.target instanceof Element ? event.target.closest(PRESSABLE) : null
  }
  page.addEventListener('click', watch, true)
  return () => page.removeEventListener('click', watch, true)
}
