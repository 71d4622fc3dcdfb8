/** Links to films on the video site: page and platform read them alike. */

const VIDEO_ID = /^[\w-]{11}$/
const SHORT_LINK_HOST = 'youtu.be'
const WATCH_HOSTS = new Set(['youtube.com', 'youtube-nocookie.com'])
/** Paths whose second part is the video. */
const VIDEO_PATHS = new Set(['embed', 'shorts', 'live', 'v'])

/** The identifier in a link as people copy it, or in the identifier itself; null when there is none. */
export function parseYouTubeId(text: string): string | null {
  const typed = text.trim()
  if (VIDEO_ID.test(typed)) return typed
  const candidate = videoInLink(/^https?:\/\//i.test(typed) ? typed : `https://${typed}`)
  return candidate && VIDEO_ID.test(candidate) ? candidate : null
}

function videoInLink(link: string): string | null | undefined {
  if (!URL.canParse(link)) return null
  const { hostname, pathname, searchParams } = new URL(link)
  const host = hostname.toLowerCase().replace(/^(www|m|music)\./, '')
  if (host === SHORT_LINK_HOST) return pathname.split('/')[1]
  if (!WATCH_HOSTS.has(host)) return null
  const [page = '', video] = pathname.split('/').filter(Boolean)
  if (page === 'watch') return searchParams.get('v')
  return VIDEO_PATHS.has(page) ? video : null
}
