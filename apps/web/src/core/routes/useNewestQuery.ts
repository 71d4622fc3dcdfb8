import { useContext, useMemo } from 'react'
import { UNSAFE_DataRouterContext as RouterContext } from 'react-router'

/**
 * Gives the query of the address as it is by now. The one that a page is drawn with follows a moment later: built on that, a
 * second choice in quick succession would drop the first.
 */
export function useNewestQuery(): () => URLSearchParams {
  const router = useContext(RouterContext)?.router
  return useMemo(() => () => new URLSearchParams(router?.state.location.search), [router])
}
