/** Side panels, the navigation drawer, and which pages of compact layouts show which navigation. */
import { BREAKPOINT_ORDER, type Breakpoint, isCompactBreakpoint, useBreakpoint } from '@kelva/ui/breakpoints'
import { useCallback, useState } from 'react'
import { useLocation } from 'react-router'
import { create } from 'zustand'
import { canZoom } from '../account/appearance'
import { useSessionStore } from '../account/session'
import { useGatewayStore } from '../realtime/store'
import { loadUiPrefs, saveUiPrefs } from './uiPrefs'

interface DrawerState {
  open: boolean
  setOpen: (open: boolean) => void
}

/** The navigation drawer of compact layouts. */
export const useDrawerStore = create<DrawerState>()((set) => ({
  open: false,
  setOpen: (open) => set({ open }),
}))

export const openDrawer = () => useDrawerStore.getState().setOpen(true)
export const closeDrawer = () => useDrawerStore.getState().setOpen(false)

export type AsideMode = 'inline' | 'overlay' | 'sheet' | 'drawer'

/** How a side panel shows: part of the layout from a breakpoint on, floating in one of three ways below it. */
export function asideModeFor(breakpoint: Breakpoint, inlineFrom: Breakpoint = 'wide'): AsideMode {
  if (BREAKPOINT_ORDER.indexOf(breakpoint) >= BREAKPOINT_ORDER.indexOf(inlineFrom)) return 'inline'
  if (breakpoint === 'desktop') return 'overlay'
  return breakpoint === 'mobile' ? 'sheet' : 'drawer'
}

/**
 * The breakpoint for the room that is left by the user's own zoom, for parts beside each other within a page. Style
 * sheets and the frame use the window's.
 */
export function useRoomBreakpoint(): Breakpoint {
  const zoom = useGatewayStore((state) => state.settings?.zoom ?? 100)
  return useBreakpoint(canZoom() ? Math.max(zoom, 100) / 100 : 1)
}

export interface Aside {
  open: boolean
  setOpen: (open: boolean) => void
  mode: AsideMode
}

/** Only an inline panel keeps its open state; a floating one starts closed, so that it never covers the page unasked. */
export function useAside(
  persistedOpen: boolean,
  setPersistedOpen: (open: boolean) => void,
  inlineFrom: Breakpoint = 'wide',
): Aside {
  const mode = asideModeFor(useRoomBreakpoint(), inlineFrom)
  const [floatingOpen, setFloatingOpen] = useState(false)
  return mode === 'inline'
    ? { open: persistedOpen, setOpen: setPersistedOpen, mode }
    : { open: floatingOpen, setOpen: setFloatingOpen, mode }
}

/** The member list beside a channel. */
export function useMembersAside(): Aside {
  const [membersOpen, setMembersOpen] = useState(() => loadUiPrefs().membersOpen)
  const setPersistedOpen = useCallback((open: boolean) => {
    setMembersOpen(open)
    saveUiPrefs({ membersOpen: open })
  }, [])
  return useAside(membersOpen, setPersistedOpen)
}

const COMMUNITY_LISTS = ['channels', 'events', 'boards']
const TAB_ROOTS = ['/home', '/communities', '/messages', '/notifications']

/** Pages below a list; the phone layout hides its bottom tabs on them. */
export function isDetailRoute(path: string): boolean {
  const [area, second, third, fourth] = path.split('/').filter(Boolean)
  if (area === 'messages' || area === 'settings' || area === 'cinema') return second !== undefined
  if (area === 'arena') return second === 'team'
  if (area !== 'c' || third === undefined) return false
  return !COMMUNITY_LISTS.includes(third) || fourth !== undefined
}

function isOwnProfile(path: string, ownUsername: string | null | undefined): boolean {
  return !!ownUsername && path.toLowerCase() === `/u/${ownUsername.toLowerCase()}`
}

/** The root page of a bottom tab. */
export function isTabRootRoute(path: string, ownUsername: string | null | undefined): boolean {
  const page = path.replace(/\/+$/, '') || '/'
  return TAB_ROOTS.includes(page) || isOwnProfile(page, ownUsername) || /^\/c\/\d{1,20}$/.test(page)
}

/** Whether the top bar has to show the back button and the menu. */
export function useShowsNavButtons(): boolean {
  const breakpoint = useBreakpoint()
  const { pathname } = useLocation()
  const ownUsername = useSessionStore((state) => state.me?.username)
  if (!isCompactBreakpoint(breakpoint)) return false
  return breakpoint === 'tablet' || !isTabRootRoute(pathname, ownUsername)
}

export type MobileTab = 'home' | 'communities' | 'messages' | 'notifications' | 'profile'

const startsWithAny = (path: string, beginnings: string[]) => beginnings.some((beginning) => path.startsWith(beginning))

/** The first entry that matches names the active bottom tab; there may be none. */
export const MOBILE_TAB_MATCHERS: readonly {
  tab: MobileTab
  matches: (path: string, ownUsername: string | null | undefined) => boolean
}[] = [
  {
    tab: 'home',
    matches: (path) =>
      path === '/home' || startsWithAny(path, ['/friends', '/events', '/saved', '/discover', '/market']),
  },
  { tab: 'communities', matches: (path) => path === '/communities' || path.startsWith('/c/') },
  { tab: 'messages', matches: (path) => path.startsWith('/messages') },
  { tab: 'notifications', matches: (path) => path === '/notifications' || path.startsWith('/inbox') },
  { tab: 'profile', matches: isOwnProfile },
]
