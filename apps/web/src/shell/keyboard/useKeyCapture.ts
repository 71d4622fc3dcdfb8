import { useEffect, useRef } from 'react'
import { keybindCapture } from '../../core/frame/keybinds'
import { settingsEscapeLock } from '../parts/unsaved'

const LOCKS = [keybindCapture, settingsEscapeLock]

/** While it is active the listener sees every key press first, no shortcut runs and Escape leaves the settings open. */
export function useKeyCapture(isActive: boolean, onKeyDown: (event: KeyboardEvent) => void): void {
  const latest = useRef(onKeyDown)
  useEffect(() => {
    latest.current = onKeyDown
  })
  useEffect(() => {
    if (!isActive) return
    const listener = (event: KeyboardEvent) => latest.current(event)
    for (const lock of LOCKS) lock.active = true
    window.addEventListener('keydown', listener, true)
    return () => {
      window.removeEventListener('keydown', listener, true)
      for (const lock of LOCKS) lock.active = false
    }
  }, [isActive])
}
