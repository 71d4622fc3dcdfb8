import { useRef } from 'react'
import { heirOf, mayFollow } from '../keepFocus'

/** What had the focus when a layer opened. Menus tell it themselves, by the element that labels them. */
const openers = new WeakMap<Element, Element | null>()

export const rememberOpener = (layer: Element | null, opener: Element | null) => {
  if (layer) openers.set(layer, opener)
}

function openerOf(layer: Element): Element | null {
  const known = openers.get(layer)
  if (known || layer.getAttribute('role') === 'dialog') return known ?? null
  return document.getElementById(layer.getAttribute('aria-labelledby') ?? '')
}

/**
 * The focused element, then what opened the layer that it is in, and so on. The last entry is the tab of the panel
 * where it began, or the area around it that can take the focus, since the work done in the layer may have removed the
 * element there.
 */
function focusPath(): Element[] {
  const path: Element[] = []
  let element = document.activeElement
  // A dialog that waits for an answer has disabled its focused button, and may be followed by the next dialog.
  if (element === document.body) element = [...document.querySelectorAll('[role="dialog"]')].at(-1) ?? element
  while (element && !path.includes(element)) {
    path.push(element)
    const layer: Element | null = element.closest('[role="menu"], [role="dialog"]')
    element = layer && openerOf(layer)
  }
  const start = path.at(-1)
  const panel = start?.closest('[role="tabpanel"]')
  const tab = document.getElementById(panel?.getAttribute('aria-labelledby') ?? '')
  const around = tab ?? start?.parentElement?.closest('[tabindex="-1"]')
  return around ? [...path, around] : path
}

let claimant: HTMLElement | null = null

/** Moves the focus to its next place, also when a layer that is closing meanwhile would return it elsewhere. */
export function claimFocus(element: HTMLElement): void {
  claimant = element
  element.focus()
}

/**
 * Returns the focus to the element that had it when a layer opened. If a dialog was opened from a menu, the menu's row
 * is gone by then, so the element that opened the menu gets it.
 */
export function useFocusReturn(open: boolean) {
  const path = useRef<Element[]>([])
  const wasOpen = useRef(false)
  // While rendering, since a field of the layer may take the focus as soon as it is mounted.
  if (open && !wasOpen.current) {
    path.current = focusPath()
    claimant = null
  }
  wasOpen.current = open

  return {
    layerRef: (layer: Element | null) => rememberOpener(layer, path.current[0] ?? null),
    returnFocus(event: Event) {
      if (event.defaultPrevented) return
      event.preventDefault()
      const start = path.current.at(-1)
      const known = claimant?.isConnected ? claimant : path.current.find((element) => element.isConnected)
      const heir = known || !start ? null : heirOf(start)
      const opener = known ?? (heir && mayFollow(heir) ? heir : null)
      claimant = null
      const { activeElement } = document
      // A dialog below may have given the focus back to its own button. A dialog that followed this one may have it
      // too, and keeps it.
      const next = activeElement?.closest('[role="dialog"]')
      const isTaken = opener?.contains(activeElement) || (next && !next.contains(opener ?? null))
      if (opener instanceof HTMLElement && !isTaken) opener.focus()
    },
  }
}
