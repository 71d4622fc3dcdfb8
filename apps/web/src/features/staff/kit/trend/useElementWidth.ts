import { useLayoutEffect, useRef, useState } from 'react'

const WIDTH_BEFORE = 320

/** The inner width of the element with this ref, in whole pixels. */
export function useElementWidth<Element extends HTMLElement>() {
  const ref = useRef<Element>(null)
  const [width, setWidth] = useState(WIDTH_BEFORE)
  useLayoutEffect(() => {
    const element = ref.current
    if (!element || typeof ResizeObserver === 'undefined') return
    const take = (measured: number) => {
      // A hidden element has no width; the last one is kept until it is shown again.
      if (Math.round(measured) > 0) setWidth(Math.round(measured))
    }
    take(element.clientWidth)
    const observer = new ResizeObserver(([entry]) => entry && take(entry.contentRect.width))
    observer.observe(element)
    return () => observer.disconnect()
  }, [])
  return [ref, width] as const
}
