import { useCallback, useSyncExternalStore } from 'react'

const canMatch = () => typeof window !== 'undefined' && typeof window.matchMedia === 'function'

/** Whether a media query matches, live. Without a query it never does, and nothing is watched. */
export function useMediaQuery(query: string | null): boolean {
  const subscribe = useCallback(
    (notify: () => void) => {
      if (!query || !canMatch()) return () => {}
      const list = window.matchMedia(query)
      list.addEventListener('change', notify)
      return () => list.removeEventListener('change', notify)
    },
    [query],
  )
  return useSyncExternalStore(
    subscribe,
    () => query !== null && canMatch() && window.matchMedia(query).matches,
    () => false,
  )
}
