import { useEffect } from 'react'
import { useLocation } from 'react-router'
import { closeDrawer, useDrawerStore } from '../core/frame/layoutState'
import { isLayerOpen } from './parts/isLayerOpen'
import { showEntry } from './parts/showEntry'

const CONTROL = ':is(a[href], button:not(:disabled))'
const ENTRY_POINTS = ['.shell-sidebar [aria-current="page"]', `.shell-sidebar ${CONTROL}`, CONTROL]

/** When the navigation drawer closes by itself, and where the focus goes as it opens and closes. */
export function useDrawerFocus(drawer: HTMLElement | null, isCompact: boolean): void {
  const { pathname } = useLocation()
  const isOpen = useDrawerStore((state) => state.open)

  // biome-ignore lint/correctness/useExhaustiveDependencies: every change of the page closes the drawer.
  useEffect(closeDrawer, [pathname])
  useEffect(() => {
    if (!isCompact) closeDrawer()
  }, [isCompact])

  useEffect(() => {
    if (!isCompact || !isOpen || !drawer) return
    const opener = document.activeElement
    const entry = ENTRY_POINTS.map((selector) => drawer.querySelector<HTMLElement>(selector)).find(Boolean)
    entry?.focus({ preventScroll: true })
    showEntry(entry)

    const closeOnEscape = (event: KeyboardEvent) => {
      if (event.key === 'Escape' && !event.defaultPrevented && !isLayerOpen()) closeDrawer()
    }
    window.addEventListener('keydown', closeOnEscape)
    return () => {
      window.removeEventListener('keydown', closeOnEscape)
      // The page that was chosen in the drawer may have taken the focus already.
      const isFree = document.activeElement === document.body || drawer.contains(document.activeElement)
      if (isFree && opener instanceof HTMLElement && opener.isConnected) opener.focus({ preventScroll: true })
    }
  }, [drawer, isCompact, isOpen])
}
