import { closeFrontLayer } from '@kelva/ui'
import { useEffect } from 'react'
import { type BlockerFunction, useBlocker } from 'react-router'
import { create } from 'zustand'

/** The browser's Back closes the dialog in front, and leaves the page only without one. */
export const closesLayer: BlockerFunction = ({ historyAction, currentLocation, nextLocation }) =>
  // A dialog that belongs to the address closes with it, but not one that was opened from there.
  historyAction === 'POP' && closeFrontLayer(nextLocation.pathname === currentLocation.pathname ? 1 : 0)

/** How many pages are shown that hold back navigations themselves: the router asks only one. */
export const useLeaveGuards = create(() => 0)

/** For every page without `useLeaveGuard`. */
export function BackClosesLayer() {
  return useLeaveGuards((guards) => guards === 0) && <LayerBlocker />
}

function LayerBlocker() {
  const blocker = useBlocker(closesLayer)
  useEffect(() => {
    if (blocker.state === 'blocked') blocker.reset()
  }, [blocker])
  return null
}
