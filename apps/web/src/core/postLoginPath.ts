import { expiredSessionPath } from './session'

const MAX_IN_APP_PATH = 512

/**
 * One slash and no second one: browsers read "//" and "/\" as the start of another site's address, and they drop tabs
 * and line feeds before they look.
 */
const LOCAL_PATH = /^\/(?![/\\])[^\s\p{Cc}]*$/u

/** Whether a text from outside (a push message, a link, an event) may be opened in the application. */
export const isInAppPath = (text: string): boolean => text.length <= MAX_IN_APP_PATH && LOCAL_PATH.test(text)

/** Whether signing in may lead to the path; back to sign-in it never leads. */
const isReturnPath = (text: string) => LOCAL_PATH.test(text) && !text.startsWith('/login')

/** The page to open after sign-in: the candidate, else where an expired session ended, else home. */
export function postLoginPath(candidate?: string | null): string {
  const target = candidate ?? expiredSessionPath()
  return target !== null && isReturnPath(target) ? target : '/home'
}

/** The page to open after registration: the requested one, else the first steps. */
export const postRegistrationPath = (candidate: string | null): string =>
  candidate !== null && isReturnPath(candidate) ? candidate : '/onboarding'
