/**
 * The invite that somebody clicked to join before they had to sign in. The click is stored in this tab only: an address
 * that asks to join may come from anybody.
 */
const WANTED_KEY = 'kelva.wantedInvite'

export function rememberWantedInvite(code: string): void {
  try {
    sessionStorage.setItem(WANTED_KEY, code)
  } catch {
    // Without storage people click again after signing in.
  }
}

/** Returns whether this invite was the wanted one, and forgets it: a click counts once. */
export function takeWantedInvite(code: string): boolean {
  try {
    const isWanted = sessionStorage.getItem(WANTED_KEY) === code
    if (isWanted) sessionStorage.removeItem(WANTED_KEY)
    return isWanted
  } catch {
    return false
  }
}
