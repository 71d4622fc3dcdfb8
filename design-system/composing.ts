import type { KeyboardEvent } from 'react'

/**
 * Whether a key belongs to a text composition, where it chooses among the suggestions. Safari ends a composition before it
 * reports the key that did so, and only the old key code still tells.
 */
export function isComposing(event: KeyboardEvent | globalThis.KeyboardEvent): boolean {
  const native = 'nativeEvent' in event ? event.nativeEvent : event
  return native.isComposing || native.keyCode === 229
}
