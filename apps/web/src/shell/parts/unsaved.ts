import { useClosedByBack } from '@kelva/ui'
import { useEffect } from 'react'
import { type BlockerFunction, useBlocker } from 'react-router'
import { create } from 'zustand'
import { useSessionStore } from '../../core/account/session'
import { placeOfPath } from '../../core/communities/communityLinks'
import { useGatewayStore } from '../../core/realtime/store'

interface DirtyState {
  dirty: boolean
  /** How often leaving was refused since the edits began. */
  alert: number
  setDirty: (dirty: boolean) => void
  nudge: () => void
}

/** Whether the page on screen has unsaved edits. One screen at a time reports here. */
export const useDirtyStore = create<DirtyState>()((set) => ({
  dirty: false,
  alert: 0,
  setDirty: (dirty) =>
    set((state) => {
      if (state.dirty === dirty) return state
      return dirty ? { dirty } : { dirty, alert: 0 }
    }),
  nudge: () => set((state) => ({ alert: state.alert + 1 })),
}))

/** Reports a screen's edits while it is shown. */
export function useDirtyFlag(dirty: boolean): void {
  useEffect(() => useDirtyStore.getState().setDirty(dirty), [dirty])
  useEffect(() => () => useDirtyStore.getState().setDirty(false), [])
}

/** Makes the unsaved bar shake and warn. */
export const nudgeUnsaved = (): void => useDirtyStore.getState().nudge()

/** True when there are unsaved edits; the caller must then stay. */
export function blockIfDirty(): boolean {
  const { dirty, nudge } = useDirtyStore.getState()
  if (dirty) nudge()
  return dirty
}

/** Whether edits made at the address can still be saved: nobody signed out, and its community and channel exist. */
function canStillBeSaved(path: string): boolean {
  if (useSessionStore.getState().status !== 'authenticated') return false
  const { ready, communities, channels } = useGatewayStore.getState()
  const { communityId, channelId } = placeOfPath(path)
  if (!ready || !communityId) return true
  return communities[communityId] !== undefined && (!channelId || channels[channelId] !== undefined)
}

const holdsUnsaved: BlockerFunction = ({ currentLocation, nextLocation }) =>
  useDirtyStore.getState().dirty &&
  nextLocation.pathname !== currentLocation.pathname &&
  canStillBeSaved(currentLocation.pathname)

const holdsQueryToo: BlockerFunction = (places) => {
  const { currentLocation, nextLocation } = places
  if (nextLocation.search === currentLocation.search) return holdsUnsaved(places)
  return useDirtyStore.getState().dirty && canStillBeSaved(currentLocation.pathname)
}

/**
 * Keeps the user from leaving a page by accident while one of its screens reports unsaved edits: the navigation is
 * refused, and the unsaved bar warns. Navigation by the application itself is allowed, for example after signing out.
 * `query` also protects the address's query, for pages that show another screen with another one.
 */
export function useLeaveGuard({ query = false }: { query?: boolean } = {}): void {
  const blocker = useBlocker(query ? holdsQueryToo : holdsUnsaved)
  useEffect(() => {
    if (blocker.state !== 'blocked') return
    blocker.reset()
    blockIfDirty()
  }, [blocker])

  const dirty = useDirtyStore((state) => state.dirty)
  // Like a dialog that asks first.
  useClosedByBack(dirty, nudgeUnsaved)
  useEffect(() => {
    if (!dirty) return
    const askFirst = (event: BeforeUnloadEvent) => {
      event.preventDefault()
      // The desktop host shows no question, so the bar alone tells why the window stays.
      nudgeUnsaved()
    }
    window.addEventListener('beforeunload', askFirst)
    return () => window.removeEventListener('beforeunload', askFirst)
  }, [dirty])
}

/** While active, Escape belongs to an interaction inside the settings screen and doesn't close it. */
export const settingsEscapeLock = { active: false }

/** Called when a drag begins, which Escape then cancels instead of closing the page. */
export const holdEscape = (): void => {
  settingsEscapeLock.active = true
}

/** Called when a drag ends. The key press that ended it still reaches the page, and must not close it. */
export const releaseEscape = (): void => {
  setTimeout(() => {
    settingsEscapeLock.active = false
  })
}
