import { useEffect, useRef } from 'react'

/**
 * Gives the focus back to what had it when a dialog opened. A dialog opened from a menu finds its opener gone by then;
 * the menu's trigger, which the closing menu tries to focus, stands in for it.
 */
export function useFocusReturn(open: boolean): (event: Event) => void {
  const opener = useRef<Element | null>(null)
  const wasOpen = useRef(false)
  // While rendering, since a field of the dialog may take the focus as soon as it is mounted.
  if (open && !wasOpen.current) opener.current = document.activeElement
  wasOpen.current = open

  useEffect(() => {
    if (!open) return
    const onFocusIn = ({ target }: FocusEvent) => {
      if (opener.current?.isConnected || !(target instanceof Element)) return
      if (!target.closest('.qv-modal, .qv-sheet')) opener.current = target
    }
    document.addEventListener('focusin', onFocusIn, true)
    return () => document.removeEventListener('focusin', onFocusIn, true)
  }, [open])

  return (event) => {
    if (event.defaultPrevented) return
    event.preventDefault()
    if (opener.current instanceof HTMLElement) opener.current.focus()
  }
}
