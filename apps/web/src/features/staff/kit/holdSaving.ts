/**
 * A press on the button that saves leaves the field first, and only then does the field show what would be saved. Such a
 * press saves nothing: 0 as the price of a code would sell it for 1. It leads back to the number.
 */
export function holdSaving(input: HTMLInputElement): void {
  const hold = (event: Event) => {
    end()
    if (!(event.target instanceof Element && event.target.closest('[type=submit]'))) return
    event.preventDefault()
    event.stopPropagation()
    input.focus()
    input.select()
  }
  // Fingers have left the screen before the field is left, so only a new press tells that the old one is over. Whoever
  // leaves by key has time to look.
  const end = () => {
    window.removeEventListener('click', hold, true)
    window.removeEventListener('pointerdown', end, true)
    window.removeEventListener('keydown', end, true)
  }
  window.addEventListener('click', hold, true)
  window.addEventListener('pointerdown', end, true)
  window.addEventListener('keydown', end, true)
}
