/** One tile in full screen, and the room's page in the whole window. */
import { useCallback, useEffect, useState } from 'react'
import { enterFullscreen, fullscreenElement, leaveFullscreen } from '../../../core/frame/fullscreen'
import { isEditableEventTarget } from '../../../core/frame/keybinds'
import { isLayerOpen } from '../../../shell/parts/isLayerOpen'

/** Whether a key press should close the focused tile, and not a dialog, a menu or a text field. */
function isUnfocusEscape(event: KeyboardEvent): boolean {
  return event.key === 'Escape' && !event.defaultPrevented && !isLayerOpen() && !isEditableEventTarget(event)
}

/** Closes the enlarged view with Escape. Pass a function that stays the same. */
export function useUnfocusEscape(isEnlarged: boolean, leave: () => void): void {
  useEffect(() => {
    if (!isEnlarged) return
    const onKeyDown = (event: KeyboardEvent) => {
      if (!isUnfocusEscape(event)) return
      event.preventDefault()
      leave()
    }
    addEventListener('keydown', onKeyDown)
    return () => removeEventListener('keydown', onKeyDown)
  }, [isEnlarged, leave])
}

export interface FullView {
  active: boolean
  toggle: () => void
  exit: () => void
}

/**
 * Shows the room in the whole window, and in full screen where the browser allows it. The whole page goes into full
 * screen, so that dialogs, menus and notices are still above the room.
 */
export function useFullView(): FullView {
  const [active, setActive] = useState(false)
  const exit = useCallback(() => setActive(false), [])
  const toggle = useCallback(() => setActive((is) => !is), [])
  useUnfocusEscape(active, exit)

  useEffect(() => {
    if (!active) return
    const root = document.documentElement
    const onChange = () => {
      if (!fullscreenElement()) setActive(false)
    }
    let isOver = false
    void enterFullscreen(root).then((isOnScreen) => {
      if (!isOnScreen) return
      if (isOver) void leaveFullscreen()
      else document.addEventListener('fullscreenchange', onChange)
    })
    return () => {
      isOver = true
      document.removeEventListener('fullscreenchange', onChange)
      void leaveFullscreen()
    }
  }, [active])
  return { active, toggle, exit }
}
