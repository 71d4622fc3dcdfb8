import { useMemo } from 'react'
import { useLocation } from 'react-router'

/** Where closing a channel's settings leads, and where closing the page there leads after that. */
export interface WayBack {
  backTo: string
  thenBackTo?: string
}

/** Goes as navigation state with the links that lead from the community's settings into those of a channel. */
export function useWayBack(): WayBack {
  const { pathname, state } = useLocation()
  const thenBackTo = state?.backTo
  return useMemo(() => ({ backTo: pathname, thenBackTo }), [pathname, thenBackTo])
}
