/** This close to the window's edge, the buttons of a dialog would be under a toast. */
const TOAST_ROOM_PX = 100
const GAP_PX = 12
/** However high the lower bar is, a toast has to be inside the window. */
const TOP_ROOM_PX = 160
/** The height of the line below many fields: help, an error, or a button. */
const FIELD_FOOT_PX = 28

/** Toasts are kept off these while they have the focus. */
const KEPT_CLEAR = 'input, textarea, [contenteditable], [data-kept-clear]'

const dialogFeet: HTMLElement[] = []
const pageFeet = new Set<HTMLElement>()

function setFloor(name: string, top: number | undefined): void {
  const { style } = document.documentElement
  if (top === undefined) style.removeProperty(name)
  else style.setProperty(name, `${Math.round(innerHeight - Math.max(top - GAP_PX, TOP_ROOM_PX))}px`)
}

/** The end of the window, or the upper edge of the keyboard. */
const visibleFoot = () => window.visualViewport?.height ?? innerHeight

/** Toasts are above the buttons of the topmost dialog if these are at the window's end, and above the page's bar. */
function place(): void {
  const buttons = dialogFeet.at(-1)?.getBoundingClientRect()
  setFloor('--qv-toast-floor', buttons && visibleFoot() - buttons.bottom < TOAST_ROOM_PX ? buttons.top : undefined)
  const shown = [...pageFeet].map((foot) => foot.getBoundingClientRect()).filter(({ height }) => height > 0)
  setFloor('--qv-toast-page-floor', shown.length > 0 ? Math.min(...shown.map(({ top }) => top)) : undefined)
}

/** For the `ref` of the row with a dialog's buttons, or of a page's lower bar. */
export function keepToastsAbove(foot: HTMLElement | null) {
  if (!foot) return
  const dialog = foot.closest('[role="dialog"]')
  if (dialog) dialogFeet.push(foot)
  else pageFeet.add(foot)
  const around = dialog ?? foot.closest('.qv-panel') ?? foot
  const observer = typeof ResizeObserver === 'undefined' ? null : new ResizeObserver(place)
  observer?.observe(around)
  observer?.observe(foot)
  // Dialogs come in with a movement, and a window that grows need not make them larger.
  around.addEventListener('animationend', place)
  window.addEventListener('resize', place)
  place()
  return () => {
    if (dialog) dialogFeet.splice(dialogFeet.indexOf(foot), 1)
    else pageFeet.delete(foot)
    observer?.disconnect()
    around.removeEventListener('animationend', place)
    window.removeEventListener('resize', place)
    place()
  }
}

/**
 * Keeps the toasts above the field in which somebody writes, wherever it is on the page, while there is room above it;
 * also above other focused elements that ask for it with `data-kept-clear`.
 * They stay there when the focus moves: their own buttons must not move away from a pointer.
 */
export function keepToastsOffField(toasts: HTMLElement) {
  const name = '--qv-toast-field-floor'
  if (toasts.childElementCount === 0) {
    setFloor(name, undefined)
    return
  }
  const lift = () => {
    const field = document.activeElement
    if (!field?.matches(KEPT_CLEAR)) return
    setFloor(name, undefined)
    const { top, bottom, left, right } = field.getBoundingClientRect()
    const place = toasts.getBoundingClientRect()
    const isBeside =
      left > place.right || right < place.left || top > place.bottom || bottom + FIELD_FOOT_PX < place.top
    if (!isBeside && top - GAP_PX > Math.max(place.height, TOP_ROOM_PX)) setFloor(name, top)
  }
  lift()
  document.addEventListener('focusin', lift)
  // The keyboard of a phone comes after the focus, and the toasts rise with it.
  window.addEventListener('resize', lift)
  return () => {
    document.removeEventListener('focusin', lift)
    window.removeEventListener('resize', lift)
  }
}
