import { useEffect, useRef } from 'react'

/** Calls the newest `store` when the component goes away, and when the whole page does. */
export function useOnLeave(store: () => void): void {
  const latest = useRef(store)
  latest.current = store
  useEffect(() => {
    const leave = () => latest.current()
    addEventListener('pagehide', leave)
    return () => {
      removeEventListener('pagehide', leave)
      leave()
    }
  }, [])
}
