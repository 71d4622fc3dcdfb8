import { type RefCallback, useCallback, useEffect, useRef } from 'react'

/**
 * The ref for an element at the end of a list; the callback runs whenever that element comes near the visible area.
 * Turning `enabled` on again repeats the check, so that a list shorter than the window continues to load.
 */
export function useLoadMoreSentinel(
  enabled: boolean,
  callback: () => void,
  rootMargin = '240px',
): RefCallback<Element> {
  const latest = useRef(callback)
  useEffect(() => {
    latest.current = callback
  })
  return useCallback(
    (element) => {
      if (!element || !enabled || typeof IntersectionObserver === 'undefined') return
      const observer = new IntersectionObserver(
        (entries) => {
          if (entries.some((entry) => entry.isIntersecting)) latest.current()
        },
        // The second margin counts where the list scrolls in a box of its own.
        { rootMargin, scrollMargin: rootMargin } as IntersectionObserverInit,
      )
      observer.observe(element)
      return () => observer.disconnect()
    },
    [enabled, rootMargin],
  )
}
