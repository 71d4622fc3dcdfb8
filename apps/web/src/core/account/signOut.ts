import { api } from '../server/api'
import { forgetWebPush } from '../start/serviceWorker'
import { useSessionStore } from './session'

/** Ends the session on this device, also when the server cannot be told. The guards then show the sign-in page. */
export async function signOut(): Promise<void> {
  forgetWebPush()
  await api.post('/auth/logout').catch(() => {})
  useSessionStore.getState().clear(false)
}
