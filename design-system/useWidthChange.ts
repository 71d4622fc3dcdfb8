import { type RefObject, useEffect, useEffectEvent } from 'react'

/** Runs when the element becomes wider or narrower: a phone is turned, or a panel opens beside it. */
export function useWidthChange(ref: RefObject<HTMLElement | null>, onChange: () => void): void {
  const change = useEffectEvent(onChange)
  useEffect(() => {
    const element = ref.current
    if (!element || typeof ResizeObserver === 'undefined') return
    let width = element.offsetWidth
    let frame = 0
    const observer = new ResizeObserver(() => {
      if (element.offsetWidth === width) return
      width = element.offsetWidth
      // Later, since browsers report an error when an observed element changes its size once more.
      cancelAnimationFrame(frame)
      frame = requestAnimationFrame(() => change())
    })
    observer.observe(element)
    return () => {
      observer.disconnect()
      cancelAnimationFrame(frame)
    }
  }, [ref])
}
