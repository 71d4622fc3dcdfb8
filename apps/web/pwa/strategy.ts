import { PRECACHE } from './precache'

/** The source of each answer: the network with the offline page as a fallback, a cache, or the browser alone. */
export type SwStrategy = 'navigate' | 'asset' | 'precached' | 'bypass'

const SERVER_PATH = /^\/(?:api|gateway|uploads|files|cdn|media)(?:\/|$)/
/** Addresses that carry a right of access, which must not outlive it in a cache. */
const SIGNED_QUERY = /[?&](?:token|sig|exp)=/

export function swStrategy(request: Pick<Request, 'method' | 'url' | 'mode'>, ownOrigin: string): SwStrategy {
  const { origin, pathname, search } = new URL(request.url)
  if (request.method !== 'GET' || origin !== ownOrigin) return 'bypass'
  if (SERVER_PATH.test(pathname) || SIGNED_QUERY.test(search)) return 'bypass'
  if (request.mode === 'navigate') return 'navigate'
  if (pathname.startsWith('/assets/')) return 'asset'
  return PRECACHE.includes(pathname) ? 'precached' : 'bypass'
}
