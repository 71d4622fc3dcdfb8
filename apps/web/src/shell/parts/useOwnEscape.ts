import { isComposing } from '@kelva/ui/index'
import { type RefObject, useEffect, useRef } from 'react'

/**
 * Lets a control inside a dialog or sheet handle the Escape key while it is active. Those layers listen on the document
 * before any element gets the key, so the event is caught in the capture phase.
 */
export function useOwnEscape(active: boolean, element: RefObject<Element | null>, onEscape: () => void): void {
  const latest = useRef(onEscape)
  useEffect(() => {
    latest.current = onEscape
  })
  useEffect(() => {
    if (!active) return
    const onKeyDown = (event: KeyboardEvent) => {
      if (event.key !== 'Escape' || isComposing(event) || !element.current?.contains(event.target as Node)) return
      event.preventDefault()
      event.stopPropagation()
      latest.current()
    }
    window.addEventListener('keydown', onKeyDown, true)
    return () => window.removeEventListener('keydown', onKeyDown, true)
  }, [active, element])
}
