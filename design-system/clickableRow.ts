import type { HTMLAttributes, SyntheticEvent } from 'react'
import { isOwnEvent } from './ownEvent'

/** Elements whose clicks belong to themselves and not to the row around them. */
export const INTERACTIVE_SELECTOR =
  'button, a[href], input, textarea, select, [role="button"], [role="link"], [role="checkbox"], [role="switch"]'

/** Whether an event comes from a control inside the element that handles it. */
export function isFromNestedControl(event: SyntheticEvent): boolean {
  const control = event.target instanceof Element ? event.target.closest(INTERACTIVE_SELECTOR) : null
  return control !== null && control !== event.currentTarget && event.currentTarget.contains(control)
}

/** Makes a whole row or card clickable without stealing clicks from the controls inside it. */
export function clickableRowProps(activate?: () => void, role = 'button'): HTMLAttributes<HTMLElement> {
  if (!activate) return {}
  return {
    role,
    tabIndex: 0,
    onClick(event) {
      if (isOwnEvent(event) && !isFromNestedControl(event)) activate()
    },
    onKeyDown(event) {
      if (event.target !== event.currentTarget || (event.key !== 'Enter' && event.key !== ' ')) return
      event.preventDefault()
      activate()
    },
  }
}
