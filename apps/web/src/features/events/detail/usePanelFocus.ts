import { usedKeyboardLast } from '@kelva/ui'
import { type RefObject, useEffect, useRef } from 'react'

/** Whoever opens the panel by key goes on in it; when it closes, everybody goes on where they were before. */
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
