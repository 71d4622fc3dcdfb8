import { beforeEach, expect, test, vi } from 'vitest'
import { failAfterReload, keepFromReloading, loadQuietly, reloadOnStaleChunk } from './staleChunk'

const answerWith = (answer: () => Promise<Response>) => vi.spyOn(globalThis, 'fetch').mockImplementation(answer)
const answers = async () => new Response()

beforeEach(() => {
  answerWith(answers)
  sessionStorage.clear()
})

const pageWith = (sessionStorage: Partial<Storage>, onLine = true) =>
  Object.assign(new EventTarget(), { sessionStorage, navigator: { onLine }, location: { reload: vi.fn() } })

const fail = (page: EventTarget) => page.dispatchEvent(new Event('vite:preloadError', { cancelable: true }))

test('missing code reloads the page once a minute, then the failure is shown', async () => {
  vi.useFakeTimers()
  const page = pageWith(sessionStorage)
  reloadOnStaleChunk(page as unknown as Window)
  expect(fail(page)).toBe(false)
  await vi.advanceTimersByTimeAsync(59_000)
  expect(fail(page)).toBe(true)
  await vi.advanceTimersByTimeAsync(1_000)
  expect(fail(page)).toBe(false)
  await vi.advanceTimersByTimeAsync(0)
  expect(page.location.reload).toHaveBeenCalledTimes(2)
  vi.useRealTimers()
})

test('the failure waits for the reload, and shows if the user keeps the page', async () => {
  vi.useFakeTimers()
  const page = pageWith(sessionStorage)
  reloadOnStaleChunk(page as unknown as Window)
  fail(page)
  const shown = vi.fn()
  failAfterReload(Promise.reject(new TypeError('no module'))).catch(shown)
  await vi.advanceTimersByTimeAsync(5_000)
  expect(shown).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(5_000)
  expect(shown).toHaveBeenCalledOnce()
  vi.useRealTimers()
})

test('nothing reloads the page during a call, nor for what is loaded again in the background', async () => {
  const page = pageWith(sessionStorage)
  reloadOnStaleChunk(page as unknown as Window)
  await loadQuietly(async () => expect(fail(page)).toBe(true))
  const endCall = keepFromReloading()
  expect(fail(page)).toBe(true)
  expect(page.location.reload).not.toHaveBeenCalled()
  endCall()
  endCall()
  expect(fail(page)).toBe(false)
})

test('leaving the page cancels what it loads, which is no reason to reload it', async () => {
  vi.useFakeTimers()
  const page = pageWith(sessionStorage)
  reloadOnStaleChunk(page as unknown as Window)
  page.dispatchEvent(new Event('beforeunload'))
  await vi.advanceTimersByTimeAsync(3_000)
  expect(fail(page)).toBe(true)
  expect(page.location.reload).not.toHaveBeenCalled()
  const shown = vi.fn()
  failAfterReload(Promise.reject(new TypeError('no module'))).catch(shown)
  await vi.advanceTimersByTimeAsync(3_000)
  expect(shown).not.toHaveBeenCalled()
  // The page stayed after all, as when the address was a download.
  await vi.advanceTimersByTimeAsync(3_000)
  expect(shown).toHaveBeenCalledOnce()
  expect(fail(page)).toBe(false)
  vi.useRealTimers()
})

test('a page that cannot remember its last reload never reloads', () => {
  const refuse = () => {
    throw new DOMException('denied', 'SecurityError')
  }
  const page = pageWith({ getItem: refuse, setItem: refuse })
  reloadOnStaleChunk(page as unknown as Window)
  expect(fail(page)).toBe(true)
  expect(page.location.reload).not.toHaveBeenCalled()
})

test('offline, missing code costs the user one dialog and not the whole page', () => {
  const page = pageWith(sessionStorage, false)
  reloadOnStaleChunk(page as unknown as Window)
  expect(fail(page)).toBe(true)
  expect(page.location.reload).not.toHaveBeenCalled()
})

test.each([
  ['cannot be reached', () => Promise.reject(new TypeError('Failed to fetch'))],
  ['restarts', async () => new Response(null, { status: 503 })],
])(
  'while the server %s, missing code costs no page either; once it is back, a reload brings the new version',
  async (_, answer) => {
    answerWith(answer)
    const page = pageWith(sessionStorage)
    reloadOnStaleChunk(page as unknown as Window)
    fail(page)
    await expect(failAfterReload(Promise.reject(new TypeError('no module')))).rejects.toMatchObject({
      isServerAway: true,
    })
    expect(page.location.reload).not.toHaveBeenCalled()
    answerWith(answers)
    fail(page)
    await vi.waitFor(() => expect(page.location.reload).toHaveBeenCalledOnce())
  },
)
