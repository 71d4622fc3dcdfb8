import { useLayoutEffect, useRef } from 'react'
import { useLocation, useNavigationType } from 'react-router'

/**
 * Runs `close` when the browser's Back or Forward has led to another page: what stands above a page belongs to it.
 * Layers that lead to another page themselves also close themselves.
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
