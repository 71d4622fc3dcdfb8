const PRESSABLE = 'button, a, [role="button"], [role="menuitem"], [role="option"]'
/** After this time, the user has seen what is under the pointer. */
const DOUBLE_CLICK_MS = 400

/**
 * Ignores the second click of a double click if another element has moved under the pointer. The first click may have
 * removed its own button, such as a row that leaves its list, and the next row would be removed by mistake. Returns the
 * function that ends this.
 */
export function stopStrayClicks(page: Window = window): () => void {
  let pressed: Element | null = null
  let pressedAt = 0
  const isStray = (event: MouseEvent) =>
    event.detail > 1 && event.timeStamp - pressedAt < DOUBLE_CLICK_MS && !!pressed && !pressed.isConnected
  const watch = (event: MouseEvent) => {
    if (isStray(event)) {
      event.preventDefault()
      event.stopPropagation()
      return
    }
    pressed = event.target instanceof Element ? event.target.closest(PRESSABLE) : null
    pressedAt = event.timeStamp
  }
  /** Otherwise the browser selects the word or the picture that is there now. */
  const keepUnselected = (event: MouseEvent) => {
    if (isStray(event)) event.preventDefault()
  }
  // After a key press, such as Escape, the next click is a new one.
  const forget = () => {
    pressed = null
  }
  // On the window, since other listeners there stop key events before they reach the document.
  page.addEventListener('mousedown', keepUnselected, true)
  page.addEventListener('click', watch, true)
  page.addEventListener('keydown', forget, true)
  return () => {
    page.removeEventListener('mousedown', keepUnselected, true)
    page.removeEventListener('click', watch, true)
    page.removeEventListener('keydown', forget, true)
  }
}
