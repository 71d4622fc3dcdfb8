/** So close to the window's edge, the buttons of a dialog would lie under a toast. */
const TOAST_ROOM_PX = 100
const GAP_PX = 12

const feet: HTMLElement[] = []

/** Toasts stand above the buttons of the topmost dialog where these reach the window's foot. */
function place(): void {
  const { style } = document.documentElement
  const foot = feet.at(-1)?.getBoundingClientRect()
  const isInTheWay = foot && innerHeight - foot.bottom < TOAST_ROOM_PX
  if (isInTheWay) style.setProperty('--qv-toast-floor', `${Math.round(innerHeight - foot.top + GAP_PX)}px`)
  else style.removeProperty('--qv-toast-floor')
}

/** For the `ref` of the row in which a dialog's buttons stand. */
export function keepToastsAbove(foot: HTMLElement | null) {
  if (!foot) return
  feet.push(foot)
  const dialog = foot.closest('[role="dialog"]') ?? foot
  const observer = typeof ResizeObserver === 'undefined' ? null : new ResizeObserver(place)
  observer?.observe(dialog)
  // Dialogs come in with a movement, and a window that grows need not make them larger.
  dialog.addEventListener('animationend', place)
  window.addEventListener('resize', place)
  place()
  return () => {
    feet.splice(feet.indexOf(foot), 1)
    observer?.disconnect()
    dialog.removeEventListener('animationend', place)
    window.removeEventListener('resize', place)
    place()
  }
}
