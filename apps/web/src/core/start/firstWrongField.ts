const WRONG_FIELD = '[aria-invalid="true"]'

/**
 * Leads whoever sends a form to its first wrong field, also when the server finds it, unless they have gone on by
 * themselves meanwhile. Works for every form of the page. Returns the function that ends it.
 */
export function focusFirstWrongField(page: Document = document): () => void {
  let watched: MutationObserver | undefined
  const letGo = () => watched?.disconnect()

  const watch = ({ target }: Event) => {
    const form = target as HTMLFormElement
    letGo()
    const look = () => {
      const field = form.querySelector<HTMLElement>(WRONG_FIELD)
      // A form that is still closed while it sends takes no focus; its opening is another change.
      if (!field || field.closest('[inert]')) return
      letGo()
      field.focus()
    }
    watched = new MutationObserver(look)
    watched.observe(form, { subtree: true, childList: true, attributeFilter: ['aria-invalid', 'inert'] })
    // What was wrong before and still is brings no change. By then the form has forgotten what the last try found.
    setTimeout(look)
  }

  // On the way down: forms in dialogs keep the event from the forms around them.
  page.addEventListener('submit', watch, true)
  for (const action of ['keydown', 'pointerdown']) page.addEventListener(action, letGo, true)
  return () => {
    letGo()
    page.removeEventListener('submit', watch, true)
    for (const action of ['keydown', 'pointerdown']) page.removeEventListener(action, letGo, true)
  }
}
