/**
 * The platform is there for this computer alone. Any page of the web could send it requests while it runs, also under a
 * name of its own that leads here; browsers tell both in every request.
 */
import type { IncomingMessage } from 'node:http'

/** How the desktop host's page is called. */
const DESKTOP_HOST = 'app://kelva'
const LOOPBACK = /^(?:127\.0\.0\.1|\[::1\]|(?:[\w-]+\.)*localhost)(?::\d+)?$/i

const hostOf = (address: string) => address.replace(/^https?:\/\//, '')

/** `siteAddress` is where the application is served, which may be elsewhere. */
export function isLocalCall({ headers: { host = '', origin } }: IncomingMessage, siteAddress: string): boolean {
  const isOurs = (name: string) => LOOPBACK.test(name) || name === hostOf(siteAddress)
  // Only browsers tell an origin, and a page without a name may be anybody's.
  return isOurs(host) && (origin === undefined || origin === DESKTOP_HOST || isOurs(hostOf(origin)))
}
