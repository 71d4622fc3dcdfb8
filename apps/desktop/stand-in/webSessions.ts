/**
 * The web sessions: where pages come from and what they may use. No browser but the runtime's own opens `app:` addresses,
 * so the pages live at `http://<host>.localhost/`, which counts as secure too; the host and its bridge scripts see only
 * the address that they gave.
 */
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http'
import { Readable } from 'node:stream'
import type Electron from 'electron'
import { chromium, isReady } from './runtime'
import { strict } from './strict'

/**
 * All of these have to be requested for the `app` scheme; a single missing one leaves `privileged`
 * false.
 */
const PRIVILEGES = ['standard', 'secure', 'supportFetchAPI', 'corsEnabled', 'stream', 'codeCache'] as const
const SCHEME = 'app'

/** The permissions that a page can request, and their names in the browser. */
const CHECKED = {
  geolocation: 'geolocation',
  midi: 'midi',
  notifications: 'notifications',
  'clipboard-read': 'clipboard-read',
  'clipboard-write': 'clipboard-sanitized-write',
} as const

type PermissionRequest = Parameters<NonNullable<Parameters<Electron.Session['setPermissionRequestHandler']>[0]>>
type PermissionCheck = NonNullable<Parameters<Electron.Session['setPermissionCheckHandler']>[0]>
type CaptureHandler = NonNullable<Parameters<Electron.Session['setDisplayMediaRequestHandler']>[0]>
type ProtocolHandler = Parameters<Electron.Protocol['handle']>[1]

/**
 * Shared by all sessions. It is set by `registerSchemesAsPrivileged` and read by each session's
 * `handle`, so the registration has to come first.
 */
let privileged = false

export class WebSession {
  /** By origin, as in the runtime: zooming a window also zooms every other window of its session. */
  readonly zoom = new Map<string, number>()
  readonly protocol = strict('protocol', {
    handle: (scheme: string, handler: ProtocolHandler) => {
      if (!privileged) throw new Error(`The scheme ${scheme} was not registered with all its privileges`)
      this.handler = handler
    },
  })
  private handler?: ProtocolHandler
  private onRequest?: (...request: PermissionRequest) => void
  private onCheck?: PermissionCheck
  private onCapture?: CaptureHandler
  private context?: Promise<string | undefined>

  constructor(private readonly number: number) {}

  setPermissionRequestHandler(handler: typeof this.onRequest) {
    this.onRequest = handler
  }
  setPermissionCheckHandler(handler: PermissionCheck) {
    this.onCheck = handler
  }
  setDisplayMediaRequestHandler(handler: CaptureHandler) {
    this.onCapture = handler
  }
  setDevicePermissionHandler() {}
  setSpellCheckerLanguages(_languages: string[]) {}

  /** The browser's own name for the session; the first one keeps its storage over a restart. */
  contextId(): Promise<string | undefined> {
    // Keeps the promise rather than its result, so callers that arrive while the context is still
    // being created share it instead of creating a second one.
    this.context ??= this.prepare()
    return this.context
  }

  private async prepare(): Promise<string | undefined> {
    const browser = chromium().browser
    // The first session passes no context id and so uses the browser's default context. Each other
    // session gets a context of its own, which separates its cookies and storage.
    const context = this.number === 0 ? undefined : await browser.send('Target.createBrowserContext')
    const browserContextId = context?.browserContextId
    const origin = this.outside(`${SCHEME}://kelva`)
    for (const [name, permission] of Object.entries(CHECKED)) {
      // The host's check handler is asked once per permission, when the context is prepared. A
      // handler set afterwards no longer changes these settings. Without a handler everything is
      // granted.
      const granted = this.onCheck?.(null, permission as never, `${SCHEME}://kelva/`, {} as never) ?? true
      const setting = granted ? 'granted' : 'denied'
      await browser.send('Browser.setPermission', { permission: { name }, setting, origin, browserContextId })
    }
    return browserContextId
  }

  mayUse(page: Electron.WebContents, permission: string, details: { mediaTypes?: ('audio' | 'video')[] }) {
    const request = { ...details, requestingUrl: page.getURL(), isMainFrame: true }
    return new Promise<boolean>((answer) => {
      // Without a handler the request is granted. With one, the promise stays pending until the
      // host calls `answer`, and only its first call counts.
      if (this.onRequest) this.onRequest(page, permission as PermissionRequest[1], answer, request as never)
      else answer(true)
    })
  }

  /** Null is a refusal. As in the runtime, an answer without the picture that was asked for throws in the host. */
  capture(page: Electron.WebContents, wanted: { video: boolean; audio: boolean }) {
    return new Promise<{ name: string; audio: boolean } | null>((answer) => {
      // Unlike `mayUse`, a missing handler refuses here, since nothing could choose what to
      // capture.
      if (!this.onCapture) return answer(null)
      const request = {
        frame: page.mainFrame,
        securityOrigin: page.getURL(),
        videoRequested: wanted.video,
        audioRequested: wanted.audio,
        userGesture: true,
      }
      this.onCapture(request, (streams) => {
        const { video, audio } = streams ?? {}
        // The refusal is given before the error below is thrown. The page's request thus ends,
        // although the exception goes to the host that called back.
        if (!video) answer(null)
        // Calling back with nothing is a plain refusal. Only an object without video, for a
        // request that wanted video, throws.
        if (streams && !video && wanted.video) {
          throw new TypeError('Video was requested, but no video stream was provided')
        }
        if (video) answer({ name: (video as Electron.DesktopCapturerSource).name ?? '', audio: Boolean(audio) })
      })
    })
  }

  outside(url: string): string {
    const { protocol, host, pathname, search, hash } = new URL(url)
    if (protocol !== `${SCHEME}:`) return url
    return `http://${host}${this.number ? `.session-${this.number}` : ''}.localhost${pathname}${search}${hash}`
  }

  async serve(url: string, method: string | undefined): Promise<Response> {
    if (!this.handler) throw new Error('The host serves nothing here')
    // Only the address and the method reach the handler; the headers and the body of the browser's
    // request do not.
    return this.handler(new Request(url, { method }))
  }
}

const sessions: WebSession[] = []
const byPartition = new Map<string, WebSession>()

function createSession(): WebSession {
  // A session's number is its index in `sessions`, which `serve` relies on to find it again.
  // Sessions must therefore never be removed or reordered.
  const created = strict('session', new WebSession(sessions.length))
  sessions.push(created)
  return created
}

async function serve(request: IncomingMessage, response: ServerResponse) {
  const [host, part = ''] = request.headers.host?.split('.') ?? []
  // The host `kelva.session-2.localhost` has `session-2` as its second part and leads to
  // `sessions[2]`. For `kelva.localhost` that part does not match, so the number falls back to 0,
  // the default session.
  const from = sessions[Number(/^session-(\d+)$/.exec(part)?.[1] ?? 0)]!
  const answer = await from.serve(`${SCHEME}://${host}${request.url}`, request.method)
  response.writeHead(answer.status, Object.fromEntries(answer.headers))
  if (answer.body) Readable.fromWeb(answer.body as never).pipe(response)
  else response.end()
}

/** The address as the host knows it. */
export const inside = (url: string) =>
  url.replace(/^http:\/\/([\w-]+)(?:\.session-\d+)?\.localhost(?=[/?#]|$)/, `${SCHEME}://$1`)

export const pageServer = createServer((request, response) => {
  // A handler that throws, or a session without one, becomes a status of 500 with the error as its
  // text, instead of an unhandled rejection.
  serve(request, response).catch((error) => response.writeHead(500).end(String(error)))
})

/**
 * Has to be the first session created: number 0 gives it the browser's default context and the
 * host names without a session part.
 */
const defaultSession = createSession()

export const session = strict('session', {
  defaultSession,
  fromPartition(partition: string) {
    // The same partition name always gives the same session, so its windows share storage, zoom
    // and handlers.
    const known = byPartition.get(partition) ?? createSession()
    byPartition.set(partition, known)
    return known
  },
})

export const protocol = strict('protocol', {
  registerSchemesAsPrivileged(schemes: Electron.CustomScheme[]) {
    // The browser's start is what makes the runtime ready, so this only works while the host's top
    // level is running or before the browser is up.
    if (isReady()) throw new Error('protocol.registerSchemesAsPrivileged should be called before app is ready')
    const own = schemes.find(({ scheme }) => scheme === SCHEME)
    privileged = PRIVILEGES.every((name) => own?.privileges?.[name] === true)
  },
  handle: defaultSession.protocol.handle,
})
