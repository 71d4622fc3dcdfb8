/** What the application's page may load and reach. There are no inline scripts, so text cannot turn into code. */

/** A server on this computer is one under development. */
const LOOPBACK = new Set(['localhost', '127.0.0.1', '[::1]'])

export function isLoopback(url: string): boolean {
  try {
    return LOOPBACK.has(new URL(url).hostname)
  } catch {
    return false
  }
}

const LOCAL_PAGES = ['http://localhost:*', 'http://127.0.0.1:*']
const LOCAL_SERVERS = ['http://localhost:*', 'ws://localhost:*', 'http://127.0.0.1:*', 'ws://127.0.0.1:*']

function serverOrigin(url: string): string | undefined {
  try {
    const { protocol, host } = new URL(url)
    return /^(https?|wss?):$/.test(protocol) ? `${protocol}//${host}` : undefined
  } catch {
    return undefined
  }
}

export function buildCsp(apiUrl: string, gatewayUrl: string, connectTo: readonly string[] = []): string {
  const api = serverOrigin(apiUrl)
  const local = isLoopback(apiUrl)
  const media = ["'self'", 'data:', 'blob:', 'https:', api, ...(local ? LOCAL_PAGES : [])]
  const directives: [name: string, sources: (string | undefined)[]][] = [
    ['default-src', ["'self'"]],
    // Noise suppression is a WebAssembly module.
    ['script-src', ["'self'", "'wasm-unsafe-eval'"]],
    ['worker-src', ["'self'", 'blob:']],
    ['style-src', ["'self'", "'unsafe-inline'"]],
    ['img-src', media],
    ['media-src', media],
    ['font-src', ["'self'", 'data:']],
    [
      'connect-src',
      [
        "'self'",
        api,
        serverOrigin(gatewayUrl),
        'https:',
        'wss:',
        ...(local ? LOCAL_SERVERS : []),
        ...connectTo.map(serverOrigin),
      ],
    ],
    ['frame-src', ['https:', ...(local ? LOCAL_PAGES : [])]],
    ['manifest-src', ["'self'"]],
    ['object-src', ["'none'"]],
    ['base-uri', ["'none'"]],
    ['form-action', ["'none'"]],
    ['frame-ancestors', ["'none'"]],
  ]
  return directives.map(([name, sources]) => [name, ...new Set(sources.filter(Boolean))].join(' ')).join('; ')
}

const TAG = /<meta http-equiv="content-security-policy"[^>]*>/

/** The policy as a tag in the page. Who may frame the page can only be said by a server, in a header. */
export const policyTag = (policy: string) =>
  `<meta http-equiv="content-security-policy" content="${policy.replace(/; frame-ancestors [^;]*/, '')}" />`

/** For hosts that send their own policy: both would apply, and the page's allows only the servers of its build. */
export const withoutPolicyTag = (page: string) => page.replace(TAG, '')
