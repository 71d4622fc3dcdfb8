/** Links of the application's own scheme, as other programs open them. Host and page read them alike. */

export const DEEP_LINK_SCHEME = 'kelva'

const MAX_LENGTH = 512

const ID = /^[A-Za-z0-9_-]{1,64}$/
const INVITE = /^[A-Za-z0-9-]{2,32}$/
/** Two dots alone would lead to the page above. */
const USERNAME = /^(?!\.\.$)[A-Za-z0-9._]{2,32}$/
const MESSAGE = /^\d{1,20}$/

/** What may follow each kind of link. A community's link may end after any of its pieces. */
const PIECES: ReadonlyMap<string, readonly RegExp[]> = new Map([
  ['invite', [INVITE]],
  ['c', [ID, ID, MESSAGE]],
  ['u', [USERNAME]],
])

/** The in-app path that a link leads to, or null when it is none of ours. */
export function parseDeepLink(link: string): string | null {
  const scheme = `${DEEP_LINK_SCHEME}:`
  if (link.length > MAX_LENGTH || link.slice(0, scheme.length).toLowerCase() !== scheme) return null
  const [address = ''] = link.slice(scheme.length).split(/[?#]/)
  const [kind = '', ...pieces] = decodePieces(address) ?? []
  const patterns = PIECES.get(kind.toLowerCase())
  if (!patterns || pieces.length === 0 || !pieces.every((piece, index) => patterns[index]?.test(piece))) return null
  return `/${kind.toLowerCase()}/${pieces.join('/')}`
}

/** Decoded after the split, so that an encoded slash stays inside its piece and is refused there. */
function decodePieces(address: string): string[] | null {
  try {
    return address
      .split('/')
      .filter(Boolean)
      .map((piece) => decodeURIComponent(piece))
  } catch {
    return null
  }
}
