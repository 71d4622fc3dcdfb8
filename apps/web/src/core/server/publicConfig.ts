import { API_BASE_URL } from '../host/config'

type PublicConfig<Fields> = Promise<Partial<Fields> | null>

/** The newest document that was asked for; a request that failed is forgotten. */
let known: PublicConfig<object> | null = null

/**
 * The platform's public settings, for everybody, signed in or not; null when the server answers with an error. Rejects
 * when it cannot be reached. Each caller names the fields it reads.
 */
export function readPublicConfig<Fields extends object>(): PublicConfig<Fields> {
  const request = fetchDocument<Fields>()
  known = request
  const forget = () => {
    if (known === request) known = null
  }
  request.then((config) => config ?? forget(), forget)
  return request
}

/** The same for callers that need it once: if this page has asked for it already, it does not ask again. */
export const knownPublicConfig = <Fields extends object>() => (known ?? readPublicConfig()) as PublicConfig<Fields>

async function fetchDocument<Fields>(): PublicConfig<Fields> {
  const response = await fetch(`${API_BASE_URL}/api/v1/config/public`, { credentials: 'include' })
  return response.ok ? await response.json() : null
}
