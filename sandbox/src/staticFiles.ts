/** The built application, sent as an ordinary web server would send it. */
import { readFile } from 'node:fs/promises'
import { basename, dirname, extname, join, normalize, sep } from 'node:path'
import { withoutPolicyTag } from '@kelva/shared/contentPolicy'

const CONTENT_TYPES: Record<string, string> = {
  // The only file without an extension tells phones which links their apps open.
  '': 'application/json',
  '.css': 'text/css; charset=utf-8',
  '.html': 'text/html; charset=utf-8',
  '.ico': 'image/x-icon',
  '.jpg': 'image/jpeg',
  '.js': 'text/javascript; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.map': 'application/json',
  '.mp3': 'audio/mpeg',
  '.png': 'image/png',
  '.svg': 'image/svg+xml',
  '.txt': 'text/plain; charset=utf-8',
  '.wasm': 'application/wasm',
  '.webmanifest': 'application/manifest+json',
  '.webp': 'image/webp',
  '.woff2': 'font/woff2',
}

/** File extensions of the compressed copies, by the name of their encoding. */
const ENCODINGS = { br: '.br', gzip: '.gz' }

const missing = () =>
  new Response('Bulunamadı', { status: 404, headers: { 'content-type': 'text/plain; charset=utf-8' } })

const START_PAGE = '/index.html'

/** Their names contain a hash of their content, so they never change and each is read once. */
const isAsset = (path: string) => basename(dirname(path)) === 'assets'
const assets = new Map<string, Uint8Array<ArrayBuffer>>()

/** Usernames may contain dots, so an address below `/u/` is always a page. */
const isPage = (path: string) => path.startsWith('/u/') || (!extname(path) && !path.startsWith('/.well-known/'))

/** Files as built; every other path is a page of the application. */
export async function staticFile(folder: string, path: string, headers: Headers): Promise<Response> {
  const wanted = isPage(path) ? START_PAGE : path
  const file = normalize(join(folder, wanted))
  if (!file.startsWith(normalize(folder + sep))) return missing()
  const sent = await (wanted === START_PAGE ? startPage(file) : smallest(file, headers))
  if (!sent) return missing()
  return new Response(sent.bytes, {
    headers: {
      'content-type': CONTENT_TYPES[extname(file)] ?? 'application/octet-stream',
      'cache-control': isAsset(wanted) ? 'public, max-age=31536000, immutable' : 'no-cache',
      vary: 'accept-encoding',
      ...(sent.encoding && { 'content-encoding': sent.encoding }),
    },
  })
}

async function startPage(file: string) {
  const page = await readFile(file, 'utf8').catch(() => null)
  return page && { bytes: withoutPolicyTag(page), encoding: null }
}

/** The file, or its first compressed copy that the browser can read. Byte ranges always come from the file itself. */
async function smallest(file: string, headers: Headers) {
  const accepted = headers.has('range') ? [] : (headers.get('accept-encoding') ?? '').split(/[\s,]+/)
  for (const [encoding, ending] of Object.entries(ENCODINGS)) {
    if (!accepted.includes(encoding)) continue
    const bytes = await contentOf(file + ending)
    if (bytes) return { bytes, encoding }
  }
  const bytes = await contentOf(file)
  return bytes && { bytes, encoding: null }
}

async function contentOf(file: string): Promise<Uint8Array<ArrayBuffer> | null> {
  const known = assets.get(file)
  if (known) return known
  const bytes = await readFile(file).catch(() => null)
  if (bytes && isAsset(file)) assets.set(file, bytes)
  return bytes
}
