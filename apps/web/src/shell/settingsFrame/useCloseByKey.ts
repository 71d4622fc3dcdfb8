import { isComposing } from '@kelva/ui/composing'
import { useEffect, useRef } from 'react'
import { settingsEscapeLock } from '../parts/unsaved'

/** Layers that close with Escape before the page does, and do not always stop the event. */
const OPEN_LAYERS = '[role="dialog"][data-state="open"], [role="menu"], [role="listbox"], .qv-popover'
const OPEN_LISTS = ':is(select, input):open'

function isLayerOpen(): boolean {
  if (document.querySelector(OPEN_LAYERS)) return true
  // Older browsers do not know the state of their own lists and pickers.
  return CSS.supports(`selector(${OPEN_LISTS})`) && document.querySelector(OPEN_LISTS) !== null
}

/** Escape closes a page of settings wherever nothing else wants the key. */
export function useCloseByKey(close: () => void): void {
  const latest = useRef(close)
  useEffect(() => {
    latest.current = close
  })
  useEffect(() => {
    const closeByKey = (event: KeyboardEvent) => {
      if (event.key !== 'Escape' || event.defaultPrevented || isComposing(event)) return
      if (!settingsEscapeLock.active && !isLayerOpen()) latest.current()
    }
    window.addEventListener('keydown', closeByKey)
    return () => window.removeEventListener('keydown', closeByKey)
  }, [])
}
