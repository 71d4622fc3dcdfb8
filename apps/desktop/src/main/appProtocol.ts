/** Serves the built application at `app://kelva/`, and the host's own small pages below `/_desktop/`. */
import { statSync } from 'node:fs'
import { extname, join, normalize, resolve, sep } from 'node:path'
import { pathToFileURL } from 'node:url'
import { withoutPolicyTag } from '@kelva/shared/contentPolicy'

export const APP_SCHEME = 'app'
const APP_HOST = 'kelva'
export const APP_ORIGIN = `${APP_SCHEME}://${APP_HOST}`
/**
 * The slash at the end belongs to the rule: `/_desktop` without it counts as a route of the
 * application.
 */
export const DESKTOP_PREFIX = '/_desktop/'

const TEXT = '; charset=utf-8'
const MIME: Readonly<Record<string, string>> = {
  '.html': `text/html${TEXT}`,
  '.js': `text/javascript${TEXT}`,
  '.mjs': `text/javascript${TEXT}`,
  '.css': `text/css${TEXT}`,
  '.json': `application/json${TEXT}`,
  '.map': `application/json${TEXT}`,
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.jpeg': 'image/jpeg',
  '.gif': 'image/gif',
  '.webp': 'image/webp',
  '.avif': 'image/avif',
  '.ico': 'image/x-icon',
  '.woff2': 'font/woff2',
  '.woff': 'font/woff',
  '.ttf': 'font/ttf',
  '.mp3': 'audio/mpeg',
  '.ogg': 'audio/ogg',
  '.wav': 'audio/wav',
  '.webm': 'video/webm',
  '.mp4': 'video/mp4',
  '.wasm': 'application/wasm',
  '.txt': `text/plain${TEXT}`,
  '.webmanifest': 'application/manifest+json',
}

/**
 * The extension is lowered first, so `a.JS` is still JavaScript. Browsers are told not to sniff,
 * so a type missing from the table arrives as plain bytes.
 */
const mimeFor = (file: string) => MIME[extname(file).toLowerCase()] ?? 'application/octet-stream'

/** Usernames may contain dots, so an address below this route never names a file. */
const NAMES = /^u[\\/]/

/**
 * False for a folder too, and for a path that cannot be examined, since `statSync` throws there.
 */
function isFile(path: string): boolean {
  try {
    return statSync(path).isFile()
  } catch {
    return false
  }
}

interface Asset {
  file: string
  /** The start page is served in place of a route of the application. */
  fallback: boolean
}

/** The file behind a URL's path, or null when nothing may be served for it. */
function resolveAsset(root: string, urlPath: string, exists = isFile): Asset | null {
  let decoded: string
  try {
    // Throws on a broken escape such as `%E0%A4%A`.
    decoded = decodeURIComponent(urlPath)
  } catch {
    return null
  }
  // Encoded separators are looked for in the raw path, because after decoding they look like real
  // ones. The NUL is looked for in the decoded text, where `%00` has become one.
  if (decoded.includes('\0') || /%2f|%5c/i.test(urlPath)) return null

  const folder = resolve(root)
  // Without its leading slashes the path stays relative; `resolve` would otherwise drop the
  // folder. For `/` nothing is left, which `normalize` turns into `.`.
  const relative = normalize(decoded.replace(/^\/+/, ''))
  const startPage = join(folder, 'index.html')
  if (relative === '.') return { file: startPage, fallback: false }
  const file = resolve(folder, relative)
  // The separator matters: with `web` as the folder, a neighbour called `web-old` would pass a
  // bare prefix test.
  if (!file.startsWith(folder + sep)) return null

  if (exists(file)) return { file, fallback: false }
  // A missing `assets/b.js` has an extension and yields null, so a script request never receives
  // HTML. `c/12/34` has none and yields the start page.
  return extname(relative) && !NAMES.test(relative) ? null : { file: startPage, fallback: true }
}

interface Sources {
  webRoot: string
  desktopRoot: string
  policy: string
  fetchFile(url: string): Promise<Response>
}

export function createAppProtocolHandler({ webRoot, desktopRoot, policy, fetchFile }: Sources) {
  const assetFor = (pathname: string): Asset | null => {
    if (!pathname.startsWith(DESKTOP_PREFIX)) return resolveAsset(webRoot, pathname)
    // One character less than the prefix is cut, which leaves `/splash.html` of
    // `/_desktop/splash.html`. These pages have no routes, so a fallback counts as missing.
    const page = resolveAsset(desktopRoot, pathname.slice(DESKTOP_PREFIX.length - 1))
    return page?.fallback ? null : page
  }

  return async ({ url, method }: Pick<Request, 'url' | 'method'>): Promise<Response> => {
    try {
      const { host, pathname } = new URL(url)
      // `host` includes a port, so an address with one is refused.
      const asset = host === APP_HOST && (method === 'GET' || method === 'HEAD') ? assetFor(pathname) : null
      if (!asset) return notFound()
      // The conversion escapes characters such as `#` and `%` in the folder's name, which would
      // change the meaning of a URL put together by hand.
      const content = await fetchFile(pathToFileURL(asset.file).href)
      if (!content.ok) return notFound()
      // HTML is read as a whole to take out the policy tag, because a browser would enforce that
      // policy along with the header's. Other files pass through as a stream.
      const body = extname(asset.file) === '.html' ? withoutPolicyTag(await content.text()) : content.body
      return new Response(method === 'HEAD' ? null : body, { headers: headersFor(asset.file, policy) })
    } catch {
      // A file that cannot be read and an address that cannot be parsed look the same to the page
      // as one that does not exist.
      return notFound()
    }
  }
}

const notFound = () => new Response('Not found', { status: 404, headers: { 'content-type': 'text/plain' } })

function headersFor(file: string, policy: string): Record<string, string> {
  return {
    'content-type': mimeFor(file),
    'content-security-policy': policy,
    'x-content-type-options': 'nosniff',
    'referrer-policy': 'strict-origin-when-cross-origin',
    'cross-origin-opener-policy': 'same-origin',
    // The names of these files contain a hash of their content.
    'cache-control': /[\\/]assets[\\/]/.test(file) ? 'public, max-age=31536000, immutable' : 'no-cache',
  }
}
