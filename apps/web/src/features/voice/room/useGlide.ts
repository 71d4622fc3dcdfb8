import { useReducedMotion } from '@kelva/ui'
import { type RefObject, useLayoutEffect, useRef } from 'react'

const GLIDE: KeyframeAnimationOptions = { duration: 280, easing: 'cubic-bezier(0.2, 0.8, 0.2, 1)' }
const APPEAR: KeyframeAnimationOptions = { duration: 200, easing: 'ease-out' }

type Place = readonly [left: number, top: number, width: number, height: number]

/**
 * Animates the tiles inside the element to their new places when `arrangement` has changed, and fades new ones in. When
 * only the window's size has changed, they move at once.
 */
export function useGlide(element: RefObject<HTMLElement | null>, arrangement: string): void {
  const isStill = useReducedMotion()
  const last = useRef<{ arrangement: string; places: Map<string, Place> }>(null)
  useLayoutEffect(() => {
    const tiles = [...(element.current?.querySelectorAll<HTMLElement>('[data-tile]') ?? [])]
    const places = new Map<string, Place>()
    for (const tile of tiles) {
      places.set(tile.dataset.tile!, [tile.offsetLeft, tile.offsetTop, tile.offsetWidth, tile.offsetHeight])
    }
    const before = last.current
    last.current = { arrangement, places }
    if (!before || before.arrangement === arrangement || isStill) return
    for (const tile of tiles) {
      const from = before.places.get(tile.dataset.tile!)
      if (from) glide(tile, from, places.get(tile.dataset.tile!)!)
      else tile.animate?.([{ opacity: 0, scale: 0.94 }, {}], APPEAR)
    }
  })
}

function glide(tile: HTMLElement, from: Place, to: Place): void {
  if (from.every((value, index) => value === to[index]) || !to[2] || !to[3]) return
  const move = `translate(${from[0] - to[0]}px, ${from[1] - to[1]}px) scale(${from[2] / to[2]}, ${from[3] / to[3]})`
  tile.animate?.(
    [
      { transform: move, transformOrigin: '0 0' },
      { transform: 'none', transformOrigin: '0 0' },
    ],
    GLIDE,
  )
}
