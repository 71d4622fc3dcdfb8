/**
 * A click on the save button first ends the editing of a number field, and only then does the field show the value to
 * be saved. Such a click must not save: 0 as the price of a code would sell it for 1. It focuses the number instead.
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
  // A touch ends before the field loses the focus, so only a new press shows that the old one is over. People who leave
  // the field by keyboard have time to see the number.
  const end = () => {
    window.removeEventListener('click', hold, true)
    window.removeEventListener('pointerdown', end, true)
    window.removeEventListener('keydown', end, true)
  }
  window.addEventListener('click', hold, true)
  window.addEventListener('pointerdown', end, true)
  window.addEventListener('keydown', end, true)
}
