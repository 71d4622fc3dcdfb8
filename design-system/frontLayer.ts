import { useEffect, useRef } from 'react'

/** For each open dialog and sheet, what asks it to close; that of the front one is the last. */
const closers: (() => void)[] = []
const openListeners = new Set<() => void>()

/** Reports a layer, so that the browser's Back closes it and not the page below. */
export function useClosedByBack(isOpen: boolean, close: () => void): void {
  const latest = useRef(close)
  latest.current = close
  useEffect(() => {
    if (!isOpen) return
    const closeThis = () => latest.current()
    closers.push(closeThis)
    for (const listener of openListeners) listener()
    return () => void closers.splice(closers.indexOf(closeThis), 1)
  }, [isOpen])
}

/** Calls the listener whenever a layer opens. Returns the function that ends this. */
export function onLayerOpen(listener: () => void): () => void {
  openListeners.add(listener)
  return () => void openListeners.delete(listener)
}

export const hasFrontLayer = (): boolean => closers.length > 0

/** Asks the layer in front to close, as its user would. */
export const closeFrontLayer = (): void => closers.at(-1)?.()
