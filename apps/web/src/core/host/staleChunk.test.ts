import { beforeEach, expect, test, vi } from 'vitest'
import { failAfterReload, keepFromReloading, loadQuietly, reloadOnStaleChunk } from './staleChunk'

const answerWith = (answer: () => Promise<Response>) => vi.spyOn(globalThis, 'fetch').mockImplementation(answer)
const answers = async () => new Response()

beforeEach(() => {
  vi.useFakeTimers()
  answerWith(answers)
  sessionStorage.clear()
  return () => void vi.useRealTimers()
})

function openPage(storage: Partial<Storage> = sessionStorage, onLine = true) {
  const reload = vi.fn()
  const page = Object.assign(new EventTarget(), {
    sessionStorage: storage,
    navigator: { onLine },
    location: { reload },
  })
  reloadOnStaleChunk(page as unknown as Window)
  const miss = async () => {
    page.dispatchEvent(new Event('vite:preloadError', { cancelable: true }))
    await vi.advanceTimersByTimeAsync(0)
  }
  return { page, reload, miss }
}

test('missing code reloads the page at most once a minute', async () => {
  const { reload, miss } = openPage()
  await miss()
  await vi.advanceTimersByTimeAsync(59_000)
  await miss()
  expect(reload).toHaveBeenCalledTimes(1)
  await vi.advanceTimersByTimeAsync(1_000)
  await miss()
  expect(reload).toHaveBeenCalledTimes(2)
})

test('the failure waits for the reload, and shows if the user keeps the page', async () => {
  const { miss } = openPage()
  await miss()
  const shown = vi.fn()
  failAfterReload(Promise.reject(new TypeError('no module'))).catch(shown)
  await vi.advanceTimersByTimeAsync(5_000)
  expect(shown).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(5_000)
  expect(shown).toHaveBeenCalledOnce()
})

test('nothing reloads the page during a call, nor for what is loaded again in the background', async () => {
  const { reload, miss } = openPage()
  await loadQuietly(miss)
  const endCall = keepFromReloading()
  await miss()
  expect(reload).not.toHaveBeenCalled()
  endCall()
  endCall()
  await miss()
  expect(reload).toHaveBeenCalledOnce()
})

test('leaving the page cancels what it loads, which is no reason to reload it', async () => {
  const { page, reload, miss } = openPage()
  page.dispatchEvent(new Event('beforeunload'))
  await vi.advanceTimersByTimeAsync(3_000)
  await miss()
  expect(reload).not.toHaveBeenCalled()
  const shown = vi.fn()
  failAfterReload(Promise.reject(new TypeError('no module'))).catch(shown)
  await vi.advanceTimersByTimeAsync(3_000)
  expect(shown).not.toHaveBeenCalled()
  // The page stayed after all, as when the address was a download.
  await vi.advanceTimersByTimeAsync(3_000)
  expect(shown).toHaveBeenCalledOnce()
  await miss()
  expect(reload).toHaveBeenCalledOnce()
})

test('a page that cannot remember its last reload never reloads', async () => {
  const refuse = () => {
    throw new DOMException('denied', 'SecurityError')
  }
  const { reload, miss } = openPage({ getItem: refuse, setItem: refuse })
  await miss()
  expect(reload).not.toHaveBeenCalled()
})

test('offline, missing code costs the user one dialog and not the whole page', async () => {
  const { reload, miss } = openPage(sessionStorage, false)
  await miss()
  expect(reload).not.toHaveBeenCalled()
})

test.each([
  ['cannot be reached', () => Promise.reject(new TypeError('Failed to fetch'))],
  ['restarts', async () => new Response(null, { status: 503 })],
])('nor while the server %s; once it is back, a reload brings the new version', async (_, answer) => {
  answerWith(answer)
  const { reload, miss } = openPage()
  await miss()
  const failure = failAfterReload(Promise.reject(new TypeError('no module')))
  await expect(failure).rejects.toMatchObject({ isServerAway: true })
  expect(reload).not.toHaveBeenCalled()
  answerWith(answers)
  await miss()
  expect(reload).toHaveBeenCalledOnce()
})
