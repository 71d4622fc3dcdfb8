import { expiredSessionPath } from '../account/session'
import { LOCAL_PATH } from './inAppPath'

/** Whether signing in may lead to the path; it never leads back to the sign-in page. */
const isReturnPath = (text: string) => LOCAL_PATH.test(text) && !text.startsWith('/login')

/** The page to open after sign-in: the candidate, else where an expired session ended, else home. */
export function postLoginPath(candidate?: string | null): string {
  const target = candidate ?? expiredSessionPath()
  return target !== null && isReturnPath(target) ? target : '/home'
}

/** The page after a sign-in without another destination. */
const FRONT_DOORS = ['/', '/home']

/** The page to open after registration: the requested one, else the first steps. */
export const postRegistrationPath = (candidate: string | null): string =>
  candidate !== null && isReturnPath(candidate) && !FRONT_DOORS.includes(candidate) ? candidate : '/onboarding'
