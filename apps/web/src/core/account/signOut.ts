import { forgetWebPush } from '../host/serviceWorker'
import { forgetDraftsOf } from '../messages/drafts'
import { ApiError, api } from '../server/api'
import { setSignOutOwed } from './owedSignOut'
import { useSessionStore } from './session'

/** So long the server may take to hear of it; the person has left already. */
const LONGEST_WAIT_MS = 5000

let leaving: Promise<void> | null = null

/** Ends the session on this device, also when the server cannot be told. The guards then show the sign-in page. */
export function signOut(): Promise<void> {
  // A second click that ended later would sign out whoever has come since.
  leaving ??= leave().finally(() => {
    leaving = null
  })
  return leaving
}

async function leave(): Promise<void> {
  const { accessToken, me, clear } = useSessionStore.getState()
  forgetWebPush()
  // Before the request, which may never end: the next start must find it.
  setSignOutOwed(true)
  // A page that waits for the server has no token to say whose session ends; it stays owed.
  if (accessToken) await tellServer()
  clear(false)
  // Whoever only ran out of time finds them again. Not before the end: until then pages may still store some.
  if (me) forgetDraftsOf(me.id)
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
