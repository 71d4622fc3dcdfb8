const WRONG_FIELD = '[aria-invalid="true"]'

/**
 * After a form was sent, moves the focus to its first wrong field, also when the server finds the error, unless the
 * user has moved on. Works for every form of the page. Returns the function that ends it.
 */
export function focusFirstWrongField(page: Document = document): () => void {
  let watched: MutationObserver | undefined
  const letGo = () => watched?.disconnect()

  const watch = ({ target }: Event) => {
    const form = target as HTMLFormElement
    letGo()
    const look = () => {
      const field = form.querySelector<HTMLElement>(WRONG_FIELD)
      // A form that is inert while it sends cannot take the focus; the end of that is another change, seen here again.
      if (!field || field.closest('[inert]')) return
      letGo()
      field.focus()
    }
    watched = new MutationObserver(look)
    watched.observe(form, { subtree: true, childList: true, attributeFilter: ['aria-invalid', 'inert'] })
    // A field that was wrong before and still is causes no change. By then the form has cleared the last errors.
    setTimeout(look)
  }

  // In the capture phase: forms in dialogs stop the event before it reaches the forms around them.
  page.addEventListener('submit', watch, true)
  for (const action of ['keydown', 'pointerdown']) page.addEventListener(action, letGo, true)
  return () => {
    letGo()
    page.removeEventListener('submit', watch, true)
    for (const action of ['keydown', 'pointerdown']) page.removeEventListener(action, letGo, true)
  }
}
