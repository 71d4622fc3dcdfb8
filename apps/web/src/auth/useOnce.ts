import { useEffect, useRef } from 'react'

/** Runs the action once, after the first display. Links from mails work only once, and development runs effects twice. */
export function useOnce(action: () => void): void {
  const done = useRef(false)
  // biome-ignore lint/correctness/useExhaustiveDependencies: the first action is the one to run.
  useEffect(() => {
    if (done.current) return
    done.current = true
    action()
  }, [])
}
