/** The accounts elsewhere that people name on their profile. Nobody checks whether they are theirs. */

import {
  CONNECTION_PROVIDERS,
  type ConnectionProvider,
  connectionSchema,
  isConnectionUrlAllowed,
} from '@kelva/contract/connections'
import { z } from 'zod'
import { body, type Family, me, param } from '../http'
import { invalid } from '../refusals'
import type { ConnectionState } from '../state'

/** Where a handle leads when its owner gave no address. */
const PROFILE_ADDRESSES: Record<ConnectionProvider, (handle: string) => string> = {
  // Handles reach these functions without a leading @, which is why the YouTube address adds its
  // own.
  github: (handle) => `https://github.com/${handle}`,
  youtube: (handle) => `https://www.youtube.com/@${handle}`,
  spotify: (handle) => `https://open.spotify.com/user/${handle}`,
  steam: (handle) => `https://steamcommunity.com/id/${handle}`,
  website: (handle) => `https://${handle}`,
}

function addressOf(provider: ConnectionProvider, handle: string): string | null {
  const isOneWord = /^@?[\w.-]+$/.test(handle)
  const address = PROFILE_ADDRESSES[provider](handle.replace(/^@/, ''))
  return isOneWord && isConnectionUrlAllowed(provider, address) ? address : null
}

export const connections: Family = (app, platform) => {
  const view = ([provider, connection]: [ConnectionProvider, ConnectionState]) => ({ provider, ...connection })
  const providerOf = (text: string) => {
    // Parsing without throwing lets the refusal name the field and carry a message for the user.
    const { success, data } = z.enum(CONNECTION_PROVIDERS).safeParse(text)
    if (!success) throw invalid('Bu hizmet desteklenmiyor.', 'provider')
    return data
  }

  app.get('/users/@me/connections', (c) => c.json([...me(c).connections].map(view)))

  app.put('/users/@me/connections/:provider', async (c) => {
    const own = me(c)
    const provider = providerOf(param(c, 'provider'))
    const { handle, url, showOnProfile } = await body(c, connectionSchema)
    // A given address that is not allowed is refused outright, whereas a handle that yields no
    // usable address merely leaves the address null.
    if (url && !isConnectionUrlAllowed(provider, url)) throw invalid('Bu bağlantıya izin verilmiyor.', 'url')
    const connection = { handle, url: url || addressOf(provider, handle), showOnProfile, verified: false }
    // There is one entry per provider, so a second PUT replaces the earlier handle, address and
    // visibility together.
    own.connections.set(provider, connection)
    platform.userChanged(own)
    return c.json(view([provider, connection]))
  })

  app.delete('/users/@me/connections/:provider', (c) => {
    const own = me(c)
    // Removing a connection that is not there still answers 204, but announces no change.
    if (own.connections.delete(providerOf(param(c, 'provider')))) platform.userChanged(own)
    return c.body(null, 204)
  })
}
