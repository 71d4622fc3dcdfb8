import { type UIEvent, useLayoutEffect, useRef } from 'react'
import { useLocation } from 'react-router'

/** For what scrolls all pages: each begins at its top, and the way back finds one where it was left. */
export function useScrollPlaces() {
  const { key, pathname } = useLocation()
  const scroller = useRef<HTMLDivElement>(null)
  const places = useRef(new Map<string, number>())
  const entry = useRef(key)

  // biome-ignore lint/correctness/useExhaustiveDependencies: a filter is another entry of the history, but no other page.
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
