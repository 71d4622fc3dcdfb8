import type { HTMLAttributes } from 'react'
import { isOwnEvent } from './ownEvent'

/** Attributes that make an element which is no button act as one; none without a handler. */
export function clickableProps(
  handler: (() => void) | undefined,
  { disabled = false }: { disabled?: boolean } = {},
): HTMLAttributes<HTMLElement> {
  if (!handler) return {}
  const activate = () => {
    if (!disabled) handler()
  }
  return {
    role: 'button',
    tabIndex: disabled ? -1 : 0,
    'aria-disabled': disabled || undefined,
    onClick(event) {
      if (isOwnEvent(event)) activate()
    },
    onKeyDown(event) {
      if (!isOwnEvent(event) || (event.key !== 'Enter' && event.key !== ' ')) return
      event.preventDefault()
      activate()
    },
  }
}
