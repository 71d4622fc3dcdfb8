import { usedKeyboardLast } from '@kelva/ui'
import { type RefObject, useEffect, useRef } from 'react'

/** A panel opened by keyboard gets the focus; when it closes, the focus returns to where it was. */
export function usePanelFocus(): RefObject<HTMLElement | null> {
  const panel = useRef<HTMLElement>(null)
  useEffect(() => {
    const opener = document.activeElement
    if (usedKeyboardLast() && opener !== document.body) panel.current?.focus()
    return () => {
      const isLost = document.activeElement === document.body
      if (isLost && opener instanceof HTMLElement) opener.focus()
    }
  }, [])
  return panel
}
