/** One tile on the whole screen, and the room's page over the whole window. */
import { useCallback, useEffect, useState } from 'react'
import { enterFullscreen, fullscreenElement, leaveFullscreen } from '../../../core/frame/fullscreen'
import { isEditableEventTarget } from '../../../core/frame/keybinds'
import { isLayerOpen } from '../../../shell/parts/isLayerOpen'

/** Whether a key press asks to leave the focused tile, and not a dialog, a menu or a text field. */
function isUnfocusEscape(event: KeyboardEvent): boolean {
  return event.key === 'Escape' && !event.defaultPrevented && !isLayerOpen() && !isEditableEventTarget(event)
}

/** Lets Escape leave what is enlarged now. Give a function that stays the same. */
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
 * The room over the whole window, and on the whole screen where the browser allows it. The screen is asked for the whole
 * page, so that dialogs, menus and notices still lie above the room.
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
