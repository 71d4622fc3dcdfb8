import { beforeEach, describe, expect, test, vi } from 'vitest'
import { ApiError, api, path, refreshFailureReason, refreshSession, type SessionPayload, setApiHooks } from './api'

const renewed = { accessToken: 'new', refreshToken: 'r2', user: { id: '1' } } as SessionPayload

/** Answers requests by path; everything that was sent is kept. */
function serve(answers: Record<string, (request: Request) => Response | Promise<Response>>): Request[] {
  const sent: Request[] = []
  vi.stubGlobal('fetch', async (input: URL | string, init?: RequestInit) => {
    const request = new Request(input, init)
    sent.push(request)
    const answer = answers[new URL(request.url).pathname.replace('/api/v1', '')]
    if (!answer) throw new TypeError('Failed to fetch')
    return answer(request)
  })
  return sent
}

const json = (body: unknown, status = 200, headers = {}) => new Response(JSON.stringify(body), { status, headers })
const pathsOf = (sent: Request[]) => sent.map((request) => new URL(request.url).pathname.replace('/api/v1', ''))

let token: string | null
let userId: string
let session = 0
const onExpired = vi.fn()
let refreshed: string[]

beforeEach(() => {
  token = 'old'
  userId = '1'
  // The refresh of an earlier test may still be shared for the rest of its turn.
  session += 1
  onExpired.mockReset()
  refreshed = []
  setApiHooks({
    getToken: () => token,
    sessionCount: () => session,
    getUserId: () => userId,
    onRefreshed: (payload) => {
      token = payload.accessToken
      refreshed.push(token)
    },
    onExpired,
  })
})

const needsNewToken = (request: Request) =>
  request.headers.get('authorization') === 'Bearer new' ? json({ fine: true }) : json({ code: 'UNAUTHORIZED' }, 401)

describe('request paths', () => {
  test('encode what was inserted, so that it stays one segment', () => {
    expect(path`/invites/${'x/../../users'}?join`).toBe('/invites/x%2F..%2F..%2Fusers?join')
    expect(path`/channels/${'12'}/members/${'@me'}/${34}`).toBe('/channels/12/members/@me/34')
  })

  test.each(['', '.', '..', '\ud800'])('refuse the segment %j', (segment) => {
    expect(() => path`/invites/${segment}`).toThrow(ApiError)
  })
})

describe('requests', () => {
  test('leave absent query values out, and send null as a body but not an absent one', async () => {
    const sent = serve({ '/list': () => json([]), '/empty': () => new Response(null, { status: 204 }) })
    await api.get('/list', { query: { limit: 50, before: null, q: undefined } })
    await expect(api.delete('/empty', null)).resolves.toBeUndefined()
    await api.post('/empty')
    expect(new URL(sent[0]!.url).search).toBe('?limit=50')
    expect(sent[0]!.headers.get('authorization')).toBe('Bearer old')
    expect(await sent[1]!.text()).toBe('null')
    expect(sent[2]!.headers.has('content-type')).toBe(false)
  })

  test.each([
    ['top level', json({ code: 'RATE_LIMITED', message: 'Yavaş', retryAfter: 3 }, 429), 'RATE_LIMITED', 3],
    ['under error', json({ error: { code: 'CONFLICT', message: 'Yavaş' } }, 409), 'CONFLICT', undefined],
    ['both', json({ error: { code: 'RATE_LIMITED', message: 'Yavaş' }, retryAfter: 3 }, 429), 'RATE_LIMITED', 3],
    ['header', json({ code: 'RATE_LIMITED', message: 'Yavaş' }, 429, { 'retry-after': '7' }), 'RATE_LIMITED', 7],
  ])('read an error given at: %s', async (_, answer, code, retryAfter) => {
    serve({ '/x': () => answer })
    await expect(api.get('/x')).rejects.toMatchObject({ status: answer.status, code, retryAfter, message: 'Yavaş' })
  })

  test('tell a lost connection from a proxy page and from a cancellation', async () => {
    serve({ '/proxy': () => new Response('<html>', { status: 502 }) })
    await expect(api.get('/proxy')).rejects.toMatchObject({ status: 502, code: 'UNKNOWN' })
    await expect(api.get('/nowhere')).rejects.toMatchObject({ status: 0, code: 'NETWORK' })
    const reason = new DOMException('stop', 'AbortError')
    vi.stubGlobal('fetch', () => Promise.reject(reason))
    await expect(api.get('/x', { signal: AbortSignal.abort(reason) })).rejects.toBe(reason)
  })
})

describe('an expired access token', () => {
  test('is renewed once for all requests that met it', async () => {
    const sent = serve({ '/a': needsNewToken, '/b': needsNewToken, '/auth/refresh': () => json(renewed) })
    const answers = await Promise.all([api.get('/a'), api.get('/b'), api.get('/a')])
    expect(answers).toEqual([{ fine: true }, { fine: true }, { fine: true }])
    expect(pathsOf(sent).filter((requestPath) => requestPath === '/auth/refresh')).toHaveLength(1)
    expect(sent).toHaveLength(7)
  })

  test('goes straight to the caller who asked for that', async () => {
    const sent = serve({ '/a': needsNewToken })
    await expect(api.post('/a', {}, { noRetry: true })).rejects.toMatchObject({ status: 401 })
    expect(sent).toHaveLength(1)
  })

  test.each([
    ['ends with a refusal', 401, 'unauthorized', 401, 1],
    ['outlives a server that is down', 503, 'network', 0, 0],
    ['outlives a server that is asked too often', 429, 'network', 0, 0],
  ])('a session %s: renewing it is answered %i', async (_, status, reason, failure, ends) => {
    serve({ '/a': needsNewToken, '/auth/refresh': () => json({}, status) })
    await expect(api.get('/a')).rejects.toMatchObject({ status: failure })
    expect(onExpired).toHaveBeenCalledTimes(ends)
    expect(refreshFailureReason).toBe(reason)
  })
})

describe('when somebody else signed in meanwhile', () => {
  const signInAs = (next: string) => {
    session += 1
    token = next
    userId = '2'
  }

  test('a late answer does not reach code that would show it to another person', async () => {
    serve({
      '/mine': () => {
        signInAs('second')
        return json({ balance: 5 })
      },
    })
    await expect(api.get('/mine')).rejects.toMatchObject({ name: 'AbortError' })
  })

  test('a late refresh changes nothing and the new session refreshes for itself', async () => {
    let answerFirst = (_: Response) => {}
    const first = new Promise<Response>((resolve) => {
      answerFirst = resolve
    })
    const answers = [first, json({ ...renewed, accessToken: 'of the second' })]
    serve({ '/auth/refresh': () => answers.shift()! })
    const late = refreshSession()
    signInAs('second')
    const own = refreshSession()
    answerFirst(json(renewed))
    await expect(late).resolves.toBeNull()
    await expect(own).resolves.toMatchObject({ accessToken: 'of the second' })
    expect(refreshed).toEqual(['of the second'])
  })

  test('a late 401 is neither repeated in their name nor ends their session', async () => {
    const sent = serve({
      '/a': () => {
        signInAs('second')
        return json({}, 401)
      },
    })
    await expect(api.post('/a', { content: 'from the first' })).rejects.toMatchObject({ status: 401 })
    expect(sent).toHaveLength(1)
    expect(onExpired).not.toHaveBeenCalled()
  })
})
