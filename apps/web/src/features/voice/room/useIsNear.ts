import { type RefObject, useEffect, useState } from 'react'

/** Elements this far beyond the edges of the window and of scrolled lists still count as near. */
const MARGIN = '25%'

/** Whether an element is visible or about to be scrolled into view. */
export function useIsNear(element: RefObject<Element | null>): boolean {
  const canTell = typeof IntersectionObserver !== 'undefined'
  const [isNear, setIsNear] = useState(!canTell)
  useEffect(() => {
    if (!canTell || !element.current) return
    const margins = { rootMargin: MARGIN, scrollMargin: MARGIN }
    const observer = new IntersectionObserver((entries) => setIsNear(entries.at(-1)!.isIntersecting), margins)
    observer.observe(element.current)
    return () => observer.disconnect()
  }, [canTell, element])
  return isNear
}
