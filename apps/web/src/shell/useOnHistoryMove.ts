import { useLayoutEffect, useRef } from 'react'
import { useLocation, useNavigationType } from 'react-router'

/**
 * Runs `close` when the browser's Back or Forward has opened another page: layers above a page belong to it. Layers
 * that open another page themselves also close themselves.
 */
export function useOnHistoryMove(close: () => void): void {
  const { pathname } = useLocation()
  const isHistoryMove = useNavigationType() === 'POP'
  const shownOn = useRef(pathname)
  // Before the new page opens anything of its own.
  useLayoutEffect(() => {
    if (shownOn.current !== pathname && isHistoryMove) close()
    shownOn.current = pathname
  })
}
