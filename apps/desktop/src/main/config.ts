/** The servers' addresses: from the environment, the person's `config.json`, the build, or the defaults. */
import { isLoopback } from '@kelva/shared/contentPolicy'
import type { DesktopConfig } from './context'

/** Used by builds that were told nothing. */
export const PRODUCTION_DEFAULTS = {
  apiUrl: 'https://api.kelva.example',
  gatewayUrl: 'wss://api.kelva.example/gateway',
  siteUrl: 'https://kelva.example',
}

const HTTP = ['http:', 'https:']
const WS = ['ws:', 'wss:']

type Addresses = Record<string, unknown>

const asRecord = (value: unknown): Addresses =>
  typeof value === 'object' && value !== null && !Array.isArray(value) ? (value as Addresses) : {}

const str = (value: unknown) => (typeof value === 'string' && value.trim()) || undefined

function validUrl(value: unknown, schemes: readonly string[]): string | undefined {
  const text = str(value)
  try {
    return text && schemes.includes(new URL(text).protocol) ? text.replace(/\/+$/, '') : undefined
  } catch {
    return undefined
  }
}

/** The gateway of a server when only its REST interface is known. */
function gatewayFromApi(apiUrl: string): string {
  const { protocol, host } = new URL(apiUrl)
  return `${protocol === 'https:' ? 'wss:' : 'ws:'}//${host}/gateway`
}

/** Installers come from the feed, so it has to be one that nobody on the way can change. */
function feedFrom(value: unknown): string | null {
  const url = validUrl(value, HTTP)
  return url && (url.toLowerCase().startsWith('https:') || isLoopback(url)) ? url : null
}

export function resolveConfig(
  env: NodeJS.ProcessEnv,
  configFile: unknown,
  buildInfo: unknown,
  packaged: boolean,
): DesktopConfig {
  const file = asRecord(configFile)
  const build = asRecord(buildInfo)

  const chosenApi = validUrl(env.KELVA_API_URL, HTTP) ?? validUrl(file.apiUrl, HTTP)
  const apiUrl = chosenApi ?? validUrl(build.apiUrl, HTTP) ?? PRODUCTION_DEFAULTS.apiUrl
  // Another server's REST interface implies its gateway too.
  const gatewayUrl =
    validUrl(env.KELVA_GATEWAY_URL, WS) ??
    validUrl(file.gatewayUrl, WS) ??
    (chosenApi ? undefined : validUrl(build.gatewayUrl, WS)) ??
    (apiUrl === PRODUCTION_DEFAULTS.apiUrl ? PRODUCTION_DEFAULTS.gatewayUrl : gatewayFromApi(apiUrl))

  return {
    apiUrl,
    gatewayUrl,
    siteUrl:
      validUrl(env.KELVA_SITE_URL, HTTP) ??
      validUrl(file.siteUrl, HTTP) ??
      validUrl(build.siteUrl, HTTP) ??
      PRODUCTION_DEFAULTS.siteUrl,
    // The first source that says anything decides, so that an empty variable turns updating off.
    updateFeedUrl: feedFrom(
      env.UPDATE_FEED_URL ?? env.KELVA_UPDATE_FEED_URL ?? str(file.updateFeedUrl) ?? build.updateFeedUrl,
    ),
    devUrl: packaged ? null : (validUrl(env.KELVA_DEV_URL, HTTP) ?? null),
  }
}
