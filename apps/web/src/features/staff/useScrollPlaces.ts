import { type UIEvent, useLayoutEffect, useRef } from 'react'
import { useLocation } from 'react-router'

/** For the element that scrolls all pages: a new page begins at its top, and going back restores its place. */
export function useScrollPlaces() {
  const { key, pathname } = useLocation()
  const scroller = useRef<HTMLDivElement>(null)
  const places = useRef(new Map<string, number>())
  const entry = useRef(key)

  // biome-ignore lint/correctness/useExhaustiveDependencies: a filter adds an entry to the history, but opens no page.
  useLayoutEffect(() => {
    if (scroller.current) scroller.current.scrollTop = places.current.get(key) ?? 0
  }, [pathname])
  useLayoutEffect(() => {
    entry.current = key
  }, [key])

  const onScroll = ({ currentTarget, target }: UIEvent<HTMLElement>) => {
    if (target === currentTarget) places.current.set(entry.current, currentTarget.scrollTop)
  }
  return { ref: scroller, onScroll }
}
