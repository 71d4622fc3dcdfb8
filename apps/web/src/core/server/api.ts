import type { User } from '@kelva/contract/records'
import { API_BASE_URL, isNativeShell } from '../host/config'
import { readJson } from './readJson'

const REFRESH_LOCK = 'kelva-refresh'
/** Another tab that hangs in its refresh must not keep this one from trying. */
const REFRESH_LOCK_WAIT_MS = 10_000

/** The answer to every successful sign-in call and to the refresh call. */
export interface SessionPayload {
  accessToken: string
  /** For hosts with a secure storage. A browser has it in a cookie, and a page that is sent one keeps it nowhere. */
  refreshToken?: string
  deviceToken?: string
  user: User
}

/** The detail record of an error answer; the keys that callers read are named. */
export interface ApiErrorDetails {
  reason?: string
  field?: string
  until?: string
  limit?: number
  permission?: string
  message?: { tr?: string; en?: string }
  retryAfter?: number
  minAge?: number
  [key: string]: unknown
}

/** The error value of every failed call. `status` is 0 when no answer came. */
export class ApiError extends Error {
  override name = 'ApiError'

  constructor(
    readonly status: number,
    readonly code: string,
    message: string,
    readonly details?: ApiErrorDetails,
    /** Seconds after which the call may be repeated. */
    readonly retryAfter?: number,
  ) {
    super(message)
  }
}

/** The same request may succeed a little later. After a 401, whoever is still signed in has a new session. */
export const isPassing = (error: unknown): boolean =>
  error instanceof ApiError && ([0, 401, 429].includes(error.status) || error.status >= 500)

export interface RequestOptions {
  /** Values that are null or absent are left out. */
  query?: Record<string, string | number | boolean | null | undefined>
  headers?: Record<string, string>
  /** Anything JSON can write; null is a body, an absent body is none. */
  body?: unknown
  signal?: AbortSignal
  /** The request continues when the page is left. */
  keepalive?: boolean
  /** Hands a 401 straight to the caller instead of renewing the session first. */
  noRetry?: boolean
}

/** The functions that the session passes to the client, which does not know the session. */
export interface ApiHooks {
  getToken(): string | null
  /** Changes whenever somebody signs in or out; whatever began under another value belongs to a session that is over. */
  sessionCount(): number
  /** Aborts when the session count changes. */
  sessionEnds?(): AbortSignal
  /** The signed-in user's identifier. */
  getUserId?(): string | null
  onRefreshed(session: SessionPayload): void
  onExpired(): void
  /** Only where the host has a secure storage. */
  getStoredRefreshToken?(): Promise<string | null>
  storeRefreshToken?(token: string): Promise<void>
}

let hooks: ApiHooks = { getToken: () => null, sessionCount: () => 0, onRefreshed: () => {}, onExpired: () => {} }

export function setApiHooks(next: ApiHooks): void {
  hooks = next
}

/**
 * Builds a request path: path`/invites/${code}`. Every inserted segment is encoded, and one that would lead to another
 * endpoint is refused, because codes, slugs and names come from addresses that strangers write.
 */
export function path(strings: TemplateStringsArray, ...segments: (string | number)[]): string {
  return strings.reduce((built, text, index) => built + encodeSegment(segments[index - 1]) + text)
}

function encodeSegment(segment: string | number | undefined): string {
  const text = String(segment ?? '')
  // Addresses fold "." and ".." away, also in their encoded form.
  if (text !== '' && text !== '.' && text !== '..' && text.isWellFormed()) {
    // Paths carry this sign as it is, and servers know the signed-in user as "@me".
    return encodeURIComponent(text).replaceAll('%40', '@')
  }
  // The same error as for a thing that does not exist, so that screens show just that.
  throw new ApiError(404, 'NOT_FOUND', '')
}

/** Sends one request under `/api/v1` and resolves with the JSON answer, or with nothing for an empty one. */
export async function apiRequest<Answer = void>(
  method: string,
  requestPath: string,
  options: RequestOptions = {},
): Promise<Answer> {
  const session = hooks.sessionCount()
  const userId = hooks.getUserId?.()
  let response = await send(method, requestPath, options)
  // An answer that outlived its session must neither renew nor end the present one, nor be repeated in its name.
  const sameSession = () => hooks.sessionCount() === session
  if (response.status === 401 && !options.noRetry && hooks.getToken() && sameSession()) {
    const renewed = await refreshSession()
    if (sameSession()) {
      if (renewed) response = await send(method, requestPath, options)
      // Only a refusal ends a session; anything else is as if this request had not reached the server.
      else if (refreshFailureReason === 'network') throw unreachable()
      else hooks.onExpired()
    }
  }
  if (!response.ok) throw await errorOf(response)
  const text = response.status === 204 ? '' : await transport(options.signal, () => response.text())
  // The caller would write the first person's answer into stores that now belong to the second.
  const nowSignedIn = hooks.getUserId?.()
  if (userId && nowSignedIn && nowSignedIn !== userId) throw new DOMException('Another user signed in', 'AbortError')
  return (text === '' ? undefined : readJson(text)) as Answer
}

type CallOptions = Omit<RequestOptions, 'body'>

const withBody =
  (method: string) =>
  <Answer = void>(requestPath: string, body?: unknown, options?: CallOptions) =>
    apiRequest<Answer>(method, requestPath, { ...options, body })

/** The verbs every feature uses; `get` (path, options), the others (path, body, options). */
export const api = {
  get: <Answer = void>(requestPath: string, options?: CallOptions) => apiRequest<Answer>('GET', requestPath, options),
  post: withBody('POST'),
  put: withBody('PUT'),
  patch: withBody('PATCH'),
  delete: withBody('DELETE'),
}

function send(method: string, requestPath: string, options: RequestOptions): Promise<Response> {
  const address = new URL(`${API_BASE_URL}/api/v1${requestPath}`)
  for (const [name, value] of Object.entries(options.query ?? {})) {
    if (value !== null && value !== undefined) address.searchParams.set(name, String(value))
  }
  const headers = new Headers(options.headers)
  const token = hooks.getToken()
  if (token) headers.set('authorization', `Bearer ${token}`)
  const { signal, keepalive } = options
  const init: RequestInit = { method, headers, credentials: 'include', signal, keepalive }
  if (options.body !== undefined) {
    headers.set('content-type', 'application/json')
    init.body = JSON.stringify(options.body)
  }
  return transport(signal, () => fetch(address, init))
}

/** Lets a cancellation pass and turns every other transport failure into the one error that callers know. */
async function transport<Result>(signal: AbortSignal | undefined, work: () => Promise<Result>): Promise<Result> {
  try {
    return await work()
  } catch (error) {
    if (signal?.aborted || (error as Error | null)?.name === 'AbortError') throw error
    throw unreachable()
  }
}

const unreachable = () => new ApiError(0, 'NETWORK', 'Sunucuya ulaşılamıyor. Bağlantını kontrol et.')

interface ErrorBody {
  code?: unknown
  message?: unknown
  details?: ApiErrorDetails | null
  retryAfter?: unknown
  error?: ErrorBody | null
}

/** Reads an error answer; proxies on the way may answer with anything, so nothing here may fail. */
async function errorOf(response: Response): Promise<ApiError> {
  const outer: ErrorBody | null = await response.json().catch(() => null)
  const body: ErrorBody = { ...outer, ...(typeof outer?.error === 'object' && outer.error) }
  const seconds = Number(body.retryAfter ?? (response.headers.get('retry-after') || undefined))
  return new ApiError(
    response.status,
    typeof body.code === 'string' ? body.code : 'UNKNOWN',
    typeof body.message === 'string' ? body.message : '',
    body.details ?? undefined,
    Number.isFinite(seconds) ? seconds : undefined,
  )
}

// ── Renewing the session ────────────────────────────────────────────────────────────────────────────────────────────

/** Why the last refresh failed; null after a success. */
export let refreshFailureReason: 'unauthorized' | 'network' | null = null

let refreshInFlight: { session: number; result: Promise<SessionPayload | null> } | null = null

/**
 * Renews the session and never rejects; null when that failed. Any number of callers share one request. The result of a
 * refresh is ignored, and null, if somebody has signed in or out meanwhile.
 */
export function refreshSession(): Promise<SessionPayload | null> {
  const session = hooks.sessionCount()
  if (refreshInFlight?.session === session) return refreshInFlight.result
  const earlier = refreshInFlight?.result
  const start = () => underRefreshLock(() => renew(session))
  const current = { session, result: earlier ? earlier.then(start) : start() }
  refreshInFlight = current
  void current.result.then(() =>
    // On the next turn, so that everyone who met the same 401 still finds this refresh.
    setTimeout(() => {
      if (refreshInFlight === current) refreshInFlight = null
    }),
  )
  return current.result
}

/** Tabs take turns: with rotating cookies, two refreshes at once would sign one of them out. */
function underRefreshLock<Result>(work: () => Promise<Result>): Promise<Result> {
  if (isNativeShell || !navigator.locks) return work()
  return navigator.locks
    .request(REFRESH_LOCK, { signal: AbortSignal.timeout(REFRESH_LOCK_WAIT_MS) }, work)
    .catch(work) as Promise<Result>
}

async function renew(session: number): Promise<SessionPayload | null> {
  const isOver = () => hooks.sessionCount() !== session
  const answer = await fetchSession()
  refreshFailureReason = typeof answer === 'string' && !isOver() ? answer : null
  if (typeof answer === 'string' || isOver()) return null
  if (answer.refreshToken) await hooks.storeRefreshToken?.(answer.refreshToken)
  if (isOver()) return null
  hooks.onRefreshed(answer)
  return answer
}

/** Requests a new access token for the session in the cookies or in the host's secure storage. */
async function fetchSession(): Promise<SessionPayload | 'unauthorized' | 'network'> {
  // An answer that came after the end of the session would replace the cookies of the next one.
  const signal = hooks.sessionEnds?.()
  try {
    const stored = isNativeShell ? await hooks.getStoredRefreshToken?.() : null
    const response = await fetch(`${API_BASE_URL}/api/v1/auth/refresh`, {
      method: 'POST',
      credentials: 'include',
      signal,
      ...(stored && {
        headers: { 'content-type': 'application/json' },
        body: JSON.stringify({ refreshToken: stored }),
      }),
    })
    if (response.ok) return readJson(await response.text()) as SessionPayload
    return response.status === 401 || response.status === 403 ? 'unauthorized' : 'network'
  } catch {
    // No connection, or an answer that is no session: the next call tries again.
    return 'network'
  }
}

/** Ends a session that nobody on this page uses any more. Returns whether it is over; false without an answer. */
export function endForgottenSession(): Promise<boolean> {
  return underRefreshLock(async () => {
    const answer = await fetchSession()
    if (typeof answer === 'string') return answer === 'unauthorized'
    if (answer.refreshToken) await hooks.storeRefreshToken?.(answer.refreshToken)
    const { accessToken } = answer
    const response = await fetch(`${API_BASE_URL}/api/v1/auth/logout`, {
      method: 'POST',
      credentials: 'include',
      signal: hooks.sessionEnds?.(),
      headers: { authorization: `Bearer ${accessToken}` },
    }).catch(() => null)
    return response !== null && (response.ok || response.status === 401)
  })
}
