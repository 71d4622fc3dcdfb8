/**
 * Toasts lie above every layer: pressing one is no press outside the layer below it. The press may be reported when its
 * toast has already gone, so the toast itself is looked for and not the place where toasts stand. The buttons of a window
 * that draws its own frame are no part of the page either. What else lies above the layers, as a ringing call does, says so
 * by `data-above-layers`.
 */
export const keepOpenForToast = (event: { target: EventTarget | null; preventDefault(): void }): boolean => {
  const inside =
    event.target instanceof Element && event.target.closest('.qv-toast, .qv-winctl, [data-above-layers]') !== null
  if (inside) event.preventDefault()
  return inside
}
