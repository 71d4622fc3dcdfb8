/*
 * Listens on the window while enabled, and calls the callback of the latest render without
 * registering the listener again.
 */
import { useEffect, useRef } from 'react'

/** Runs the callback for Ctrl+K and Cmd+K, whatever the keyboard calls itself. */
export function usePaletteHotkey(onPress: () => void, enabled = true): void {
  const latest = useRef(onPress)
  useEffect(() => {
    latest.current = onPress
  })
  useEffect(() => {
    if (!enabled) return
    const onKeyDown = (event: KeyboardEvent) => {
      if (event.defaultPrevented || !(event.ctrlKey || event.metaKey) || event.altKey || event.shiftKey) return
      if (event.key.toLowerCase() !== 'k') return
      event.preventDefault()
      // Repeats from a held key are still kept from the browser, but call nothing.
      if (!event.repeat) latest.current()
    }
    window.addEventListener('keydown', onKeyDown)
    return () => window.removeEventListener('keydown', onKeyDown)
  }, [enabled])
}
