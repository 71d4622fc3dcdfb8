import { type RefObject, useLayoutEffect, useRef } from 'react'

/**
 * For something that stands in a button only while the button is disabled. Browsers take the focus from such a button;
 * after the wait it comes back, unless it went elsewhere.
 */
export function useFocusAfterWait(): RefObject<HTMLSpanElement | null> {
  const mark = useRef<HTMLSpanElement>(null)
  useLayoutEffect(() => {
    const button = mark.current?.closest('button')
    if (!button || document.activeElement !== button) return
    return () =>
      queueMicrotask(() => {
        if (button.isConnected && document.activeElement === document.body) button.focus({ preventScroll: true })
      })
  }, [])
  return mark
}
