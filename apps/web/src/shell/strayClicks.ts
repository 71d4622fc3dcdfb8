const PRESSABLE = 'button, a, [role="button"], [role="menuitem"], [role="option"]'
/** Whoever presses again after longer has seen what stands there now. */
const DOUBLE_CLICK_MS = 400

/**
 * Keeps the second half of a double click from what has moved under the pointer. The first half may have taken its own
 * button away, as with a row that leaves its list; the next row would be sent after it unasked. Returns the function that
 * ends this.
 */
export function stopStrayClicks(page: Window = window): () => void {
  let pressed: Element | null = null
  let pressedAt = 0
  const watch = (event: MouseEvent) => {
    const isSecondHalf = event.detail > 1 && event.timeStamp - pressedAt < DOUBLE_CLICK_MS
    if (isSecondHalf && pressed && !pressed.isConnected) {
      event.preventDefault()
      event.stopPropagation()
      return
    }
    pressed = event.target instanceof Element ? event.target.closest(PRESSABLE) : null
    pressedAt = event.timeStamp
  }
  // Whoever has used the keyboard in between, as for Escape, means another click.
  const forget = () => {
    pressed = null
  }
  // On the window, since other listeners there keep keys from the document.
  page.addEventListener('click', watch, true)
  page.addEventListener('keydown', forget, true)
  return () => {
    page.removeEventListener('click', watch, true)
    page.removeEventListener('keydown', forget, true)
  }
}
