import { useCallback, useMemo, useSyncExternalStore } from 'react'

const canMatch = () => typeof window !== 'undefined' && typeof window.matchMedia === 'function'

/** Whether a media query matches, live. Without a query it never does, and nothing is watched. */
export function useMediaQuery(query: string | null): boolean {
  // Asking the browser again at every rendering costs more than the rest of a list's row.
  const list = useMemo(() => (query && canMatch() ? window.matchMedia(query) : null), [query])
  const subscribe = useCallback(
    (notify: () => void) => {
      list?.addEventListener('change', notify)
      return () => list?.removeEventListener('change', notify)
    },
    [list],
  )
  return useSyncExternalStore(
    subscribe,
    () => list?.matches ?? false,
    () => false,
  )
}
