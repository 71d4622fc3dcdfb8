import { useEffect, useRef } from 'react'

/** Closes each dialog and sheet that is open and may be closed, the front one last. */
const closers: (() => void)[] = []

/** Reports a layer, so that the browser's Back closes it and not the page below. */
export function useClosedByBack(isClosable: boolean, close: () => void): void {
  const latest = useRef(close)
  latest.current = close
  useEffect(() => {
    if (!isClosable) return
    const closeThis = () => latest.current()
    closers.push(closeThis)
    return () => void closers.splice(closers.indexOf(closeThis), 1)
  }, [isClosable])
}

/** Closes the layer in front, as its user would, and returns whether there is one. */
export function closeFrontLayer(): boolean {
  closers.at(-1)?.()
  return closers.length > 0
}
