/** How films of the video site are played here. */
import { WEB_APP_ORIGIN } from '../../core/host/config'
import { knownPublicConfig } from '../../core/server/publicConfig'

export interface CinemaConfig {
  /** `fake` for platforms that cannot reach a video site: a film without pictures runs instead. */
  youtube: 'live' | 'fake'
  /** The small page that holds the site's player. */
  playerUrl: string
}

/** The site's player runs only in pages from the web. In some hosts the application's own page is not one. */
const playerOrigin = /^https?:/.test(location.origin) ? location.origin : WEB_APP_ORIGIN
const DEFAULT: CinemaConfig = { youtube: 'live', playerUrl: `${playerOrigin}/_cinema/youtube.html` }

let loading: Promise<CinemaConfig> | null = null

/** Requests the page once; after a failure the next call requests it again. */
export function loadCinemaConfig(): Promise<CinemaConfig> {
  loading ??= readConfig().catch((error: unknown) => {
    loading = null
    throw error
  })
  return loading
}

async function readConfig(): Promise<CinemaConfig> {
  const document = await knownPublicConfig<{ cinema?: Partial<CinemaConfig> }>()
  if (!document) throw new Error('The public configuration cannot be read.')
  const { youtube, playerUrl } = document.cinema ?? {}
  return { youtube: youtube ?? DEFAULT.youtube, playerUrl: playerUrl || DEFAULT.playerUrl }
}
