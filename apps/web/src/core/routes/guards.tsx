import { Suspense, useEffect, useRef } from 'react'
import { Navigate, Outlet, useLocation } from 'react-router'
import { forgetExpiredSessionPath, useSessionStore } from '../account/session'
import { UnreachableState } from './errorPages'
import { BootSpinner } from './placeholders'
import { postLoginPath, postRegistrationPath } from './postLoginPath'
import type { LazyPage } from './routes'

/** Before it is known whether somebody is signed in. */
function SessionCheck() {
  const isWaiting = useSessionStore((state) => state.isWaiting)
  return isWaiting ? <UnreachableState /> : <BootSpinner />
}

/** Shows its routes only to signed-in people. `ageBlockPage` replaces them for an account that is too young. */
export function RequireAuth({ ageBlockPage: AgeBlockPage }: { ageBlockPage: LazyPage }) {
  const status = useSessionStore((state) => state.status)
  const userId = useSessionStore((state) => state.me?.id)
  const isAgeBlocked = useSessionStore((state) => Boolean(state.me?.ageBlock))
  const hasLeft = useHasLeft()
  const { pathname, search } = useLocation()

  const showsPage = status === 'authenticated' && !isAgeBlocked
  useEffect(() => {
    if (showsPage) forgetExpiredSessionPath()
  }, [showsPage])

  if (status === 'loading') return <SessionCheck />
  if (status === 'anonymous') {
    return <Navigate to={hasLeft ? '/login' : `/login?next=${encodeURIComponent(pathname + search)}`} replace />
  }
  if (isAgeBlocked) {
    return (
      <Suspense fallback={<BootSpinner />}>
        <AgeBlockPage />
      </Suspense>
    )
  }
  // Another account gets screens of its own: what the components hold belongs to the first.
  return <Outlet key={userId} />
}

/** Whether somebody has just signed out here by choice. The next person must not learn which page that was. */
function useHasLeft(): boolean {
  const status = useSessionStore((state) => state.status)
  const hasLeft = useSessionStore((state) => state.hasLeft)
  const wasHere = useRef(false)
  // Also while the page still waited for the server to say who is signed in.
  if (status !== 'anonymous') wasHere.current = true
  return hasLeft && wasHere.current
}

/** Shows its routes to signed-out visitors and moves everybody else on, also right after they have signed in. */
export function GuestOnly() {
  const status = useSessionStore((state) => state.status)
  const { pathname, search, state } = useLocation()
  const hasLeft = useSessionStore((session) => session.hasLeft)
  const hadLeft = useRef(hasLeft)
  useEffect(() => {
    hadLeft.current = hasLeft
  }, [hasLeft])
  if (status === 'loading') return <SessionCheck />
  // The session of a deleted account may seem to have expired, until the page learns the reason.
  if (hasLeft && !hadLeft.current && search) return <Navigate to={pathname} replace />
  if (status === 'anonymous') return <Outlet />
  const next = new URLSearchParams(search).get('next')
  const target = pathname === '/register' ? postRegistrationPath(next) : postLoginPath(next ?? state?.next)
  return <Navigate to={target} replace />
}
