import { useClosedByBack } from '@kelva/ui'
import { act, renderHook } from '@testing-library/react'
import { beforeEach, expect, test, vi } from 'vitest'
import { createAppRouter } from './appRouter'

beforeEach(() => {
  vi.useFakeTimers()
  // Routers listen as long as their page lives.
  const listen = vi.spyOn(window, 'addEventListener')
  return () => {
    for (const [type, listener] of listen.mock.calls) window.removeEventListener(type, listener)
    vi.useRealTimers()
  }
})

const MOVE_MS = 5

/**
 * A history that moves as browsers do: a little after it was told to. Some give up a move when the next one is asked for,
 * the others make all of them.
 */
function openBrowser(givesUp: boolean) {
  const show = history.replaceState.bind(history)
  /** The first one belongs to another site. */
  const entries = [{ state: null as unknown, url: 'elsewhere' }]
  const hasLeft = vi.fn()
  let index = 0
  let pending: { to: number; timer: ReturnType<typeof setTimeout> } | null = null
  const write = (state: unknown, url = location.pathname) => {
    entries[index] = { state, url }
    show(state, '', url)
  }
  const arrive = (to: number) => {
    if (!entries[to] || to === index) return
    index = to
    if (to === 0) return hasLeft()
    write(entries[to].state, entries[to].url)
    dispatchEvent(new PopStateEvent('popstate'))
  }
  vi.spyOn(history, 'replaceState').mockImplementation((state, _, url) => write(state, url?.toString()))
  vi.spyOn(history, 'pushState').mockImplementation((state, _, url) => {
    entries.length = ++index
    write(state, url?.toString())
  })
  vi.spyOn(history, 'go').mockImplementation((steps = 0) => {
    if (!givesUp) return void setTimeout(() => arrive(index + steps), MOVE_MS)
    const to = (pending?.to ?? index) + steps
    if (!entries[to]) return
    clearTimeout(pending?.timer)
    const timer = setTimeout(() => {
      pending = null
      arrive(to)
    }, MOVE_MS)
    pending = { to, timer }
  })
  history.pushState(null, '', '/0')
  return { hasLeft }
}

async function openApp(givesUp: boolean, pages = ['/1', '/2', '/3']) {
  const { hasLeft } = openBrowser(givesUp)
  const router = createAppRouter([{ path: '*' }])
  for (const page of pages) await router.navigate(page)
  const close = vi.fn()
  const dialog = renderHook(({ isOpen }) => useClosedByBack(isOpen, close), { initialProps: { isOpen: false } })
  const setOpen = (isOpen: boolean) => act(() => dialog.rerender({ isOpen }))
  close.mockImplementation(() => setOpen(false))
  return { router, hasLeft, close, setOpen, settle: () => vi.advanceTimersByTimeAsync(2000) }
}

test.each([
  ['gives up a move for the next one', true],
  ['makes every move', false],
])('a browser that %s shows the page of its address, however Back is pressed', async (_, givesUp) => {
  const { router, hasLeft, close, setOpen, settle } = await openApp(givesUp)
  setOpen(true)
  history.go(-1)
  await settle()
  expect(close).toHaveBeenCalledOnce()
  expect([location.pathname, router.state.location.pathname]).toEqual(['/3', '/3'])

  let seed = 1
  const random = (below: number) => {
    seed = (seed * 48271) % 2147483647
    return seed % below
  }
  for (let round = 0; round < 300; round++) {
    setOpen(false)
    while (history.state.idx < 9) await router.navigate(`/${round}-${history.state.idx}`)
    // There are pages to go forward to, too.
    void router.navigate(-2)
    await settle()
    const before = location.pathname
    const holds = random(2) === 0
    setOpen(holds)
    // A dialog that asks first stays open.
    close.mockImplementation(() => {})
    for (let press = 0; press <= random(3); press++) {
      history.go(random(5) === 0 ? -2 : -1)
      await vi.advanceTimersByTimeAsync(random(3 * MOVE_MS))
    }
    await settle()
    expect(location.pathname, `round ${round}`).toBe(router.state.location.pathname)
    if (holds) expect(location.pathname, `round ${round}`).toBe(before)
  }
  expect(hasLeft).not.toHaveBeenCalled()
})

test('a step of the application is no press of Back, and a double one is one', async () => {
  const { router, close, setOpen, settle } = await openApp(true)
  setOpen(true)
  void router.navigate(-1)
  void router.navigate(-1)
  await settle()
  expect(close).not.toHaveBeenCalled()
  expect(router.state.location.pathname).toBe('/2')
})

test('on the first page, too, Back closes the dialog, and then leaves the application by one press', async () => {
  const { router, hasLeft, close, setOpen, settle } = await openApp(true, [])
  const back = async () => {
    history.go(-1)
    await settle()
  }
  setOpen(true)
  await back()
  expect(close).toHaveBeenCalledOnce()
  setOpen(true)
  await back()
  expect(close).toHaveBeenCalledTimes(2)
  await router.navigate('/1')
  await router.navigate('/2')
  history.go(-3)
  await settle()
  expect([location.pathname, router.state.location.pathname]).toEqual(['/0', '/0'])
  expect(hasLeft).not.toHaveBeenCalled()
  // What was closed there does not come again.
  setOpen(true)
  setOpen(false)
  await router.navigate('/closed', { replace: true })
  await back()
  expect(hasLeft).toHaveBeenCalled()
  expect(router.state.location.pathname).toBe('/closed')
})

test('parts of the page that use the arrows do not get the keys of Back and Forward', async () => {
  await openApp(true)
  const hear = vi.fn()
  document.addEventListener('keydown', hear)
  for (const altKey of [true, false]) {
    document.body.dispatchEvent(new KeyboardEvent('keydown', { key: 'ArrowLeft', altKey, bubbles: true }))
  }
  document.removeEventListener('keydown', hear)
  expect(hear).toHaveBeenCalledOnce()
})
