import { useMemo } from 'react'
import { useLocation } from 'react-router'

/** Where closing a channel's settings leads, and where closing that page leads after that. */
export interface WayBack {
  backTo: string
  thenBackTo?: string
}

/** The navigation state of links from the community's settings to those of a channel. */
export function useWayBack(): WayBack {
  const { pathname, state } = useLocation()
  const thenBackTo = state?.backTo
  return useMemo(() => ({ backTo: pathname, thenBackTo }), [pathname, thenBackTo])
}
