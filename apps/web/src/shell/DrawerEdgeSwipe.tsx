import { useSwipe } from '@kelva/ui'
import { useRef } from 'react'
import { openDrawer } from '../core/frame/layoutState'

const THRESHOLD_PX = 56
const SLOP_PX = 6
const FALLBACK_WIDTH_PX = 320

/** A strip along the window's left edge where a swipe opens the navigation drawer. */
export function DrawerEdgeSwipe({ drawer }: { drawer: HTMLElement | null }) {
  const width = useRef(0)
  const swipe = useSwipe({
    axis: 'x',
    direction: 1,
    threshold: THRESHOLD_PX,
    slop: SLOP_PX,
    pointerTypes: ['touch', 'pen'],
    onStart() {
      width.current = drawer?.offsetWidth || FALLBACK_WIDTH_PX
    },
    onMove(offset) {
      if (!drawer) return
      drawer.style.transition = 'none'
      drawer.style.visibility = 'visible'
      drawer.style.transform = `translateX(${Math.min(0, offset - width.current)}px)`
    },
    onEnd(committed) {
      for (const property of ['transition', 'visibility', 'transform']) drawer?.style.removeProperty(property)
      if (committed) openDrawer()
    },
  })
  return <div className="shell-edge" aria-hidden="true" {...swipe} />
}
