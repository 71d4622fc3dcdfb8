import { isComposing } from '@kelva/ui/composing'
import { useEffect, useRef } from 'react'
import { useNavigate } from 'react-router'
import { blockIfDirty, settingsEscapeLock } from '../../shell/settingsKit'

/** What closes with Escape before the page does, and does not always take the key for itself. */
const OPEN_LAYERS = '[role="dialog"][data-state="open"], [role="menu"], [role="listbox"], .qv-popover'
const OPEN_LISTS = ':is(select, input):open'

/** The place of the shown entry in the application's own history. */
const historyIndex = (): number => window.history.state?.idx ?? 0

function isLayerOpen(): boolean {
  if (document.querySelector(OPEN_LAYERS)) return true
  // Older browsers do not know the state of their own lists and pickers.
  return CSS.supports(`selector(${OPEN_LISTS})`) && document.querySelector(OPEN_LISTS) !== null
}

/**
 * Leads back to where the settings were opened from, however many sections were visited, unless something is unsaved.
 * Escape does the same wherever nothing else wants the key.
 */
export function useCloseSettings(): () => void {
  const navigate = useNavigate()
  const opened = useRef(historyIndex())
  const close = () => {
    if (blockIfDirty()) return
    // After a reload in a section, the list of a phone lies before the entry that this page began with.
    const steps = Math.max(historyIndex() - opened.current, 0) + 1
    if (steps <= historyIndex()) navigate(-steps)
    else navigate('/home', { replace: true })
  }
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
  return close
}
