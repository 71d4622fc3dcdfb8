import { useContext, useMemo } from 'react'
import { UNSAFE_DataRouterContext as RouterContext } from 'react-router'

/**
 * Returns a function that reads the query of the present address. The one that a page is rendered with follows a moment
 * later: if it were used, a second choice in quick succession would drop the first.
 */
export function useNewestQuery(): () => URLSearchParams {
  const router = useContext(RouterContext)?.router
  return useMemo(() => () => new URLSearchParams(router?.state.location.search), [router])
}
