import { type RefObject, useLayoutEffect, useRef } from 'react'

/** How much of the neighbours stays visible, to show that the row continues. */
const NEIGHBOUR_PX = 24

/** For a row that scrolls where it has no room: each new choice, marked `is-on`, is brought into sight. */
export function useChosenInSight(value: unknown): RefObject<HTMLDivElement | null> {
  const row = useRef<HTMLDivElement>(null)
  // biome-ignore lint/correctness/useExhaustiveDependencies: the value tells when another one is chosen
  useLayoutEffect(() => {
    const chosen = row.current?.querySelector<HTMLElement>('.is-on')
    if (!row.current || !chosen) return
    const { offsetLeft, offsetWidth } = chosen
    const { scrollLeft, clientWidth } = row.current
    const isWhole =
      offsetLeft - NEIGHBOUR_PX >= scrollLeft && offsetLeft + offsetWidth + NEIGHBOUR_PX <= scrollLeft + clientWidth
    if (!isWhole) {
      row.current.scrollLeft = offsetLeft - (clientWidth - offsetWidth) / 2
    }
  }, [value])
  return row
}
