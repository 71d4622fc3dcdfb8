import { useContext, useMemo } from 'react'
import { type Location, UNSAFE_DataRouterContext as RouterContext } from 'react-router'

/**
 * Returns a function that reads the present address. The one that a page is rendered with follows a moment later: if it
 * were used, a second choice in quick succession would drop the first.
 */
export function useNewestLocation(): () => Location | undefined {
  const router = useContext(RouterContext)?.router
  return useMemo(() => () => router?.state.location, [router])
}

export function useNewestQuery(): () => URLSearchParams {
  const newestLocation = useNewestLocation()
  return useMemo(() => () => new URLSearchParams(newestLocation()?.search), [newestLocation])
}
