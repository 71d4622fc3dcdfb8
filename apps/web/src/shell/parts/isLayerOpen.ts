import { isLayerPending } from '@kelva/ui'

/** Whether a dialog or menu is above the page, which the Escape key has to close first. */
export function isLayerOpen(): boolean {
  // Closed drawers have the dialog role too, but no open state.
  return isLayerPending() || document.querySelector('[role="dialog"][data-state="open"], [role="menu"]') !== null
}
