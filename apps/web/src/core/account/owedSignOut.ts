/**
 * A sign-out that the server has not heard of. The browser's cookie and the host's stored token would sign the same
 * person in again at the next start, so this browser remembers it until the server knows or somebody signs in.
 */
import { endForgottenSession } from '../server/api'

const OWED_KEY = 'kelva.signOutOwed'

export function isSignOutOwed(): boolean {
  try {
    return localStorage.getItem(OWED_KEY) !== null
  } catch {
    return false
  }
}

export function setSignOutOwed(owed: boolean): void {
  try {
    if (owed) localStorage.setItem(OWED_KEY, '1')
    else localStorage.removeItem(OWED_KEY)
  } catch {
    // Without storage a sign-out lasts only if the server has heard of it.
  }
}

/** Calls `listener` when somebody signs out in another tab, where the server may not have heard of it. */
export function onSignOutElsewhere(listener: () => void): void {
  addEventListener('storage', ({ key, newValue }) => {
    if (key === OWED_KEY && newValue !== null) listener()
  })
}

/** Sends an owed sign-out to the server; returns whether the server has received it. */
export async function sendOwedSignOut(): Promise<boolean> {
  if (!isSignOutOwed() || !(await endForgottenSession()) || !isSignOutOwed()) return false
  setSignOutOwed(false)
  return true
}
