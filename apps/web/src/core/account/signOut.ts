/**
 * Every way to leave by choice: signing out, deactivating and deleting the account. A session that expires does not
 * come through here, so the person still finds their unsent texts later.
 */
import type { Snowflake } from '@kelva/contract/records'
import { desktopBridge } from '../host/config'
import { forgetWebPush } from '../host/serviceWorker'
import { forgetDraftsOf } from '../messages/drafts'
import { ApiError, api } from '../server/api'
import { setSignOutOwed } from './owedSignOut'
import { lastOwner } from './ownStorage'
import { useSessionStore } from './session'

/** How long the server may take to answer before the sign-out continues without it. */
const LONGEST_WAIT_MS = 5000
const LONGEST_FAREWELL_MS = 2000

const farewells = new Set<() => Promise<unknown>>()

/**
 * Registers a function that ends something while the server still knows the person, such as a call that others would
 * still hear. Returns the function that removes it.
 */
export function beforeSignOut(end: () => Promise<unknown>): () => void {
  farewells.add(end)
  return () => void farewells.delete(end)
}

let leaving: Promise<void> | null = null

/** Ends the session on this device, also when the server cannot be reached. The guards then show the sign-in page. */
export function signOut(): Promise<void> {
  // A second click must not start another one, which could sign out the next person.
  leaving ??= leave().finally(() => {
    leaving = null
  })
  return leaving
}

async function leave(): Promise<void> {
  const { accessToken, me } = useSessionStore.getState()
  forgetWebPush()
  // Set before anything that may never end: the next start must find it.
  setSignOutOwed(true)
  const tooLong = new Promise((resolve) => setTimeout(resolve, LONGEST_FAREWELL_MS))
  await Promise.race([tooLong, Promise.allSettled([...farewells].map((end) => end()))])
  // A page that could not reach the server has no token that names the session, so the sign-out stays owed.
  if (accessToken) await tellServer()
  endHere(me?.id)
}

/** For people who have just deactivated or deleted their account: the server has ended their session. */
export function leaveWithAccount(userId: Snowflake | undefined): void {
  forgetWebPush()
  endHere(userId)
}

/** Deletes this person's data, so that the next person finds none of it. */
function endHere(userId = lastOwner()): void {
  useSessionStore.getState().clear(false)
  desktopBridge?.notifications?.closeAll()
  // A session that only expired keeps its drafts. Removed last, since pages may store some until then.
  if (userId) forgetDraftsOf(userId)
}

async function tellServer(): Promise<void> {
  try {
    await api.post('/auth/logout', undefined, { signal: AbortSignal.timeout(LONGEST_WAIT_MS) })
    setSignOutOwed(false)
  } catch (error) {
    // A session that the server does not know any more is over.
    if (error instanceof ApiError && error.status === 401) setSignOutOwed(false)
  }
}
