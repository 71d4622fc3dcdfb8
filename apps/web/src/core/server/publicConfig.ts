import { API_BASE_URL } from '../host/config'

/**
 * What the platform tells everybody, signed in or not; null when the server answers with an error. Rejects when it cannot
 * be reached. Each caller names the fields it reads.
 */
export async function readPublicConfig<Fields extends object>(): Promise<Partial<Fields> | null> {
  const response = await fetch(`${API_BASE_URL}/api/v1/config/public`, { credentials: 'include' })
  return response.ok ? await response.json() : null
}
