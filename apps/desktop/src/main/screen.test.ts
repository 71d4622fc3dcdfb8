/*
 * Puts capture requests to the handler that setupScreenShare installs and checks the streams each
 * one is answered with. The fake session only keeps that handler, and ask wraps its callback in a
 * promise, so a test can make a choice or let time pass while a request waits. The clock is faked
 * before each test, so both time limits run out only when a test advances it.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { DesktopContext } from './context'
import { type ScreenShare, setupScreenShare } from './screen'

const SCREEN = { id: 'screen:0:0', name: 'Screen 1' }
let listed: (typeof SCREEN)[]
vi.mock('electron', () => ({ desktopCapturer: { getSources: async () => listed } }))

type Answer = { video: typeof SCREEN; audio?: string } | null
type Handler = (request: object, answer: (streams: Answer) => void) => void
let handler: Handler
let share: ScreenShare
const send = vi.fn()

function setUp(platform: NodeJS.Platform) {
  const ctx = { platform, appOrigins: ['app://kelva'], send } as unknown as DesktopContext
  const setDisplayMediaRequestHandler = (given: Handler) => {
    handler = given
  }
  share = setupScreenShare(ctx, { setDisplayMediaRequestHandler } as never)
}
const ask = (request: object = {}) =>
  new Promise<Answer>((answer) =>
    handler({ securityOrigin: 'app://kelva/', frame: null, audioRequested: true, ...request }, answer),
  )

beforeEach(() => {
  vi.useFakeTimers()
  send.mockClear()
  listed = [SCREEN]
  setUp('win32')
})
afterEach(() => {
  vi.useRealTimers()
})

test.each<[string, NodeJS.Platform, object, boolean, Answer]>([
  ['with sound', 'win32', {}, true, { video: SCREEN, audio: 'loopback' }],
  ['with sound that nobody chose', 'win32', {}, false, { video: SCREEN }],
  ['with sound that the page does not want', 'win32', { audioRequested: false }, true, { video: SCREEN }],
  ['with sound on another system', 'darwin', {}, true, { video: SCREEN }],
  ['for a foreign page', 'win32', { securityOrigin: 'https://evil.example' }, true, null],
])('a chosen screen is captured %s', async (_, platform, request, audio, answer) => {
  setUp(platform)
  share.select({ sourceId: SCREEN.id, audio })
  expect(await ask(request)).toEqual(answer)
})

test('a window that has closed meanwhile is not replaced by another picture', async () => {
  // This id is not among the listed sources, so the lookup finds nothing and the answer is null,
  // not the first screen.
  share.select({ sourceId: 'window:7:0', audio: false })
  expect(await ask()).toBeNull()
})

test('a request without a fresh choice opens the picker, and only the newest one waits', async () => {
  share.select({ sourceId: SCREEN.id, audio: false })
  // A choice must be younger than 60,000 ms, so at exactly that age it has already lapsed and the
  // request has to ask the page.
  vi.advanceTimersByTime(60_000)
  const first = ask()
  // The handler reaches send without awaiting anything, so the call is visible as soon as ask
  // returns.
  expect(send).toHaveBeenCalledOnce()
  // A new request first settles the waiting one with null; otherwise the first promise would never
  // resolve.
  const second = ask()
  expect(await first).toBeNull()
  share.select({ sourceId: SCREEN.id, audio: false })
  expect(await second).toEqual({ video: SCREEN })

  const cancelled = ask()
  share.cancel()
  expect(await cancelled).toBeNull()
  const forgotten = ask()
  vi.advanceTimersByTime(120_000)
  expect(await forgotten).toBeNull()
})
