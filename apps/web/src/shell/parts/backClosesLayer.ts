import { closeFrontLayer } from '@kelva/ui'
import { useEffect } from 'react'
import { type BlockerFunction, useBlocker } from 'react-router'

/** The browser's Back closes the dialog in front, and leaves the page only without one. */
export const closesLayer: BlockerFunction = ({ historyAction, currentLocation, nextLocation }) =>
  // A dialog that belongs to the address closes with it.
  historyAction === 'POP' && nextLocation.pathname !== currentLocation.pathname && closeFrontLayer()

/** For pages without `useLeaveGuard`, since the router asks only one. */
export function BackClosesLayer() {
  const blocker = useBlocker(closesLayer)
  useEffect(() => {
    if (blocker.state === 'blocked') blocker.reset()
  }, [blocker])
  return null
}
