/**
 * Toasts are above every layer: pressing one is no press outside the layer below it. The press may be reported when its
 * toast is already removed, so the toast itself is looked up and not the place of toasts. The buttons of a window that
 * has its own frame are not part of the page either. Other elements above the layers, such as a ringing call, have the
 * attribute `data-above-layers`.
 */
export const keepOpenForToast = (event: { target: EventTarget | null; preventDefault(): void }): boolean => {
  const inside =
    event.target instanceof Element && event.target.closest('.qv-toast, .qv-winctl, [data-above-layers]') !== null
  if (inside) event.preventDefault()
  return inside
}
