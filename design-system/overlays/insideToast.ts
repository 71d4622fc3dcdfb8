/** Toasts lie above every layer: pressing one is no press outside the layer below it. */
export const keepOpenForToast = (event: { target: EventTarget | null; preventDefault(): void }): boolean => {
  const inside = event.target instanceof Element && event.target.closest('.qv-toasts') !== null
  if (inside) event.preventDefault()
  return inside
}
