import { type RefObject, useEffect, useState } from 'react'

/** How far beyond the scroller's edge a column still counts as near: about the width of one. */
const MARGIN = '0px 300px'

/** Whether a column is visible or nearly. A column with the focus stays near. */
export function useIsNear(column: RefObject<HTMLElement | null>, initially: boolean): boolean {
  const [isNear, setIsNear] = useState(initially)
  useEffect(() => {
    const element = column.current
    if (!element || typeof IntersectionObserver === 'undefined') return setIsNear(true)
    const observer = new IntersectionObserver(
      (entries) => setIsNear(entries.at(-1)!.isIntersecting || element.contains(document.activeElement)),
      { root: element.parentElement, rootMargin: MARGIN },
    )
    observer.observe(element)
    return () => observer.disconnect()
  }, [column])
  return isNear
}
