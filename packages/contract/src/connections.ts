/** Accounts elsewhere that people name on their profile: which services there are and what a link may lead to. */
import { z } from 'zod'

export const CONNECTION_PROVIDERS = ['github', 'youtube', 'spotify', 'steam', 'website'] as const
export type ConnectionProvider = (typeof CONNECTION_PROVIDERS)[number]

/** The web hosts of each service; their subdomains count too. A website may be anywhere. */
const CONNECTION_HOSTS: Record<Exclude<ConnectionProvider, 'website'>, readonly string[]> = {
  github: ['github.com'],
  youtube: ['youtube.com', 'youtu.be'],
  spotify: ['spotify.com'],
  steam: ['steamcommunity.com', 'store.steampowered.com'],
}

/** The body of PUT /users/@me/connections/:provider. */
export const connectionSchema = z.object({
  handle: z.string().trim().min(1).max(64),
  url: z.string().trim().max(512).nullish(),
  showOnProfile: z.boolean().default(true),
})

/** Whether an account of this service may lead there: over https only, and to the service's own hosts. */
export function isConnectionUrlAllowed(provider: ConnectionProvider, text: string): boolean {
  if (!URL.canParse(text)) return false
  const { protocol, username, password, hostname } = new URL(text)
  if (protocol !== 'https:' || username || password || !hostname.includes('.')) return false
  if (provider === 'website') return true
  return CONNECTION_HOSTS[provider].some((host) => hostname === host || hostname.endsWith(`.${host}`))
}
