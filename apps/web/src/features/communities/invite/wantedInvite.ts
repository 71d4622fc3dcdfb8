/**
 * The invite for which somebody pressed to join and then had to sign in. Only this tab knows of the press: an address that
 * asks to join may come from anybody.
 */
const WANTED_KEY = 'kelva.wantedInvite'

export function rememberWantedInvite(code: string): void {
  try {
    sessionStorage.setItem(WANTED_KEY, code)
  } catch {
    // Without storage one presses once more after signing in.
  }
}

/** Whether this invite was the wanted one. A press counts once. */
export function takeWantedInvite(code: string): boolean {
  try {
    const isWanted = sessionStorage.getItem(WANTED_KEY) === code
    if (isWanted) sessionStorage.removeItem(WANTED_KEY)
    return isWanted
  } catch {
    return false
  }
}
