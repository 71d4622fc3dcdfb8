import { usedKeyboardLast } from '@kelva/ui/index'
import { type RefObject, useLayoutEffect } from 'react'

/**
 * For a bar whose buttons disappear with it, as those for saving: after a press by keyboard, the focus goes back to the
 * field that had it before.
 */
export function useFocusBack(bar: RefObject<HTMLElement | null>): void {
  useLayoutEffect(() => {
    const section = bar.current!
    let field: HTMLElement | null = null
    const remember = ({ relatedTarget }: FocusEvent) => {
      if (relatedTarget && !section.contains(relatedTarget as Node)) field = relatedTarget as HTMLElement
    }
    section.addEventListener('focusin', remember)
    return () => {
      const { activeElement, body } = document
      // A button that waited for its answer has lost the focus already.
      const isHere = activeElement === body || section.contains(activeElement)
      // Once the bar is gone: until then React keeps the focus where it was.
      if (isHere && usedKeyboardLast()) queueMicrotask(() => field?.focus({ preventScroll: true }))
    }
  }, [bar])
}
