import { useEffect, useRef } from 'react'

/** Closes each dialog and sheet that is open, unless it refuses, the front one last. */
const closers: (() => void)[] = []

/** Reports a layer, so that the browser's Back closes it and not the page below. */
export function useClosedByBack(isOpen: boolean, close: () => void): void {
  const latest = useRef(close)
  latest.current = close
  useEffect(() => {
    if (!isOpen) return
    const closeThis = () => latest.current()
    closers.push(closeThis)
    return () => void closers.splice(closers.indexOf(closeThis), 1)
  }, [isOpen])
}

/** Asks the layer in front to close, as its user would, and returns whether there is one. */
export function closeFrontLayer(): boolean {
  closers.at(-1)?.()
  return closers.length > 0
}
