import { useSyncExternalStore } from 'react'
import { useMediaQuery } from './mediaQuery'

export type Breakpoint = 'mobile' | 'tablet' | 'laptop' | 'desktop' | 'wide'

/** The widths in CSS pixels where breakpoints begin; `mobile` is the widest width that still counts as one. */
export const BREAKPOINTS = { wide: 1440, desktop: 1280, laptop: 1024, mobile: 480 } as const

/** From narrow to wide; breakpoints compare by their place in this list. */
export const BREAKPOINT_ORDER: readonly Breakpoint[] = ['mobile', 'tablet', 'laptop', 'desktop', 'wide']

export const TOUCH_FIRST_QUERY = '(hover: none) and (pointer: coarse)'

export function breakpointForWidth(width: number): Breakpoint {
  if (width >= BREAKPOINTS.wide) return 'wide'
  if (width >= BREAKPOINTS.desktop) return 'desktop'
  if (width >= BREAKPOINTS.laptop) return 'laptop'
  return width > BREAKPOINTS.mobile ? 'tablet' : 'mobile'
}

export function isCompactBreakpoint(breakpoint: Breakpoint): boolean {
  return breakpoint === 'tablet' || breakpoint === 'mobile'
}

/** The phone presentation: every narrow window, and a medium one on a touch-first device. */
export function isMobileLayout(breakpoint: Breakpoint, coarse: boolean): boolean {
  return breakpoint === 'mobile' || (breakpoint === 'tablet' && coarse)
}

const hasWindow = typeof window !== 'undefined'
const widthSubscribers = new Set<() => void>()
let lastWidth = hasWindow ? window.innerWidth : BREAKPOINTS.wide
let listening = false

// One listener for the whole page, however many components ask; a change of height alone renders nothing.
function onResize() {
  if (window.innerWidth === lastWidth) return
  lastWidth = window.innerWidth
  for (const notify of [...widthSubscribers]) notify()
}

function subscribeWidth(notify: () => void) {
  if (!listening) {
    listening = true
    lastWidth = window.innerWidth
    window.addEventListener('resize', onResize)
  }
  widthSubscribers.add(notify)
  return () => {
    widthSubscribers.delete(notify)
  }
}

/**
 * The breakpoint of the window; renders again only when its name changes. With a `zoom` it is the one for the room that
 * is left when everything is that much larger, which style sheets cannot know.
 */
export function useBreakpoint(zoom = 1): Breakpoint {
  return useSyncExternalStore(
    subscribeWidth,
    () => (hasWindow ? breakpointForWidth(window.innerWidth / zoom) : 'wide'),
    () => 'wide',
  )
}

/** Whether the device is touch-first: no hover and a coarse pointer. */
export const useCoarsePointer = (): boolean => useMediaQuery(TOUCH_FIRST_QUERY)

/** The one test by which components choose their phone presentation. */
export function useMobileLayout(): boolean {
  const breakpoint = useBreakpoint()
  const coarse = useCoarsePointer()
  return isMobileLayout(breakpoint, coarse)
}
