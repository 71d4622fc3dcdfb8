/*
 * Opens the emoji picker on Ctrl or Cmd+E and the file choice on Ctrl or Cmd+Shift+U, through one
 * keydown listener on the window that exists only while `enabled` is true.
 */
import { type RefObject, useEffect, useRef } from 'react'
import { isEditableEventTarget } from '../../../core/frame/keybinds'

interface ComposerShortcuts {
  openEmoji: () => void
  chooseFiles: () => void
}

/** Shortcuts of the whole window, except where somebody writes something else. */
export function useComposerShortcuts(
  enabled: boolean,
  area: RefObject<HTMLTextAreaElement | null>,
  shortcuts: ComposerShortcuts,
): void {
  // The listener reads the callbacks through this ref, so new functions in a render do not make it
  // register again.
  const latest = useRef(shortcuts)
  latest.current = shortcuts
  useEffect(() => {
    if (!enabled) return
    const onKeyDown = (event: KeyboardEvent) => {
      if (event.defaultPrevented || !(event.ctrlKey || event.metaKey) || event.altKey) return
      if (event.target !== area.current && isEditableEventTarget(event)) return
      // A dialog is in front of the composer.
      if (
        event.target instanceof Element &&
        event.target.closest('[role="dialog"]')?.contains(area.current) === false
      ) {
        return
      }
      // With Shift held the key arrives as "U", so case is removed before comparing.
      const key = event.key.toLowerCase()
      if (key === 'e' && !event.shiftKey) latest.current.openEmoji()
      else if (key === 'u' && event.shiftKey) latest.current.chooseFiles()
      else return
      // Reached only after a shortcut has run; other combinations return above and keep their
      // browser meaning.
      event.preventDefault()
    }
    window.addEventListener('keydown', onKeyDown)
    return () => window.removeEventListener('keydown', onKeyDown)
  }, [enabled, area])
}
