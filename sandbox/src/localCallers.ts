/**
 * The platform serves this computer alone. While it runs, any web page could send it requests, even through a host name
 * that points here. Browsers name the host and the page's origin in every request, so both are checked.
 */
import type { IncomingMessage } from 'node:http'

/** The origin of the desktop host's page. */
const DESKTOP_HOST = 'app://kelva'
const LOOPBACK = /^(?:127\.0\.0\.1|\[::1\]|(?:[\w-]+\.)*localhost)(?::\d+)?$/i

const hostOf = (address: string) => address.replace(/^https?:\/\//, '')

/** `siteAddress` is where the application is served, which may be elsewhere. */
export function isLocalCall({ headers: { host = '', origin } }: IncomingMessage, siteAddress: string): boolean {
  const isOurs = (name: string) => LOOPBACK.test(name) || name === hostOf(siteAddress)
  // Only browsers send an origin, and the origin `null` may be any page's.
  return isOurs(host) && (origin === undefined || origin === DESKTOP_HOST || isOurs(hostOf(origin)))
}
