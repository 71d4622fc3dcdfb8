import { beforeEach, expect, test, vi } from 'vitest'
import {
  applyServiceWorkerUpdate,
  followPushLinks,
  registerServiceWorker,
  serviceWorkerEnvironment,
  shouldRegisterServiceWorker,
  useServiceWorkerUpdateStore,
} from './serviceWorker'

class Worker extends EventTarget {
  state = 'installing'
  postMessage = vi.fn()
  enter(state: string) {
    this.state = state
    this.dispatchEvent(new Event('statechange'))
  }
}

const suitable = {
  production: true,
  desktop: false,
  nativeApp: false,
  supported: true,
  secureContext: true,
  optedOut: false,
}

/** A loaded page that a worker controls; `age` is the time since it started loading. */
function pageOf(age: number) {
  const registration = Object.assign(new EventTarget(), {
    waiting: null,
    installing: null as Worker | null,
    update: async () => {},
  })
  const container = Object.assign(new EventTarget(), {
    controller: {} as object | null,
    startMessages: vi.fn(),
    register: vi.fn(async () => registration),
  })
  const page = Object.assign(new EventTarget(), {
    document: { readyState: 'complete' },
    navigator: { serviceWorker: container },
    performance: { now: () => age },
    location: { reload: vi.fn() },
    setInterval: vi.fn(),
  })
  const findUpdate = () => {
    const worker = new Worker()
    registration.installing = worker
    registration.dispatchEvent(new Event('updatefound'))
    worker.enter('installed')
    return worker
  }
  return { page: page as unknown as Window, container, findUpdate, reload: page.location.reload }
}

beforeEach(() => useServiceWorkerUpdateStore.setState({ waiting: null }))

test('only a browser with a production build gets a service worker', () => {
  expect(shouldRegisterServiceWorker(suitable)).toBe(true)
  for (const [fact, value] of Object.entries(suitable)) {
    expect(shouldRegisterServiceWorker({ ...suitable, [fact]: !value }), fact).toBe(false)
  }
  localStorage.setItem('kelva.sw', 'off')
  vi.stubGlobal('kelvaNative', { platform: 'unheard of' })
  expect(serviceWorkerEnvironment(window)).toMatchObject({ optedOut: true, nativeApp: true })
  vi.unstubAllGlobals()
})

test('a version found early takes over silently, a later one waits for the user', async () => {
  const early = pageOf(30_000)
  registerServiceWorker(early.page, suitable)
  await vi.waitFor(() => expect(early.findUpdate().postMessage).toHaveBeenCalledWith({ type: 'SKIP_WAITING' }))
  expect(useServiceWorkerUpdateStore.getState().waiting).toBeNull()
  expect(early.reload).not.toHaveBeenCalled()

  const late = pageOf(600_000)
  registerServiceWorker(late.page, suitable)
  await vi.waitFor(() => {
    late.findUpdate()
    expect(useServiceWorkerUpdateStore.getState().waiting).not.toBeNull()
  })
  applyServiceWorkerUpdate(late.page)
  expect(late.reload).not.toHaveBeenCalled()
  late.container.dispatchEvent(new Event('controllerchange'))
  late.container.dispatchEvent(new Event('controllerchange'))
  expect(late.reload).toHaveBeenCalledOnce()
})

test.each(['activated', 'redundant'])('the page reloads at once when another tab made the version %s', (state) => {
  const { page, reload } = pageOf(600_000)
  useServiceWorkerUpdateStore.setState({ waiting: { state } as ServiceWorker })
  applyServiceWorkerUpdate(page)
  expect(reload).toHaveBeenCalledOnce()
})

test('a push click leads somewhere, also one that came before anybody listened', () => {
  const { page, container } = pageOf(0)
  registerServiceWorker(page, suitable)
  const click = (data: unknown) => container.dispatchEvent(new MessageEvent('message', { data }))
  for (const url of ['/messages/1', '/messages/2']) click({ type: 'NAVIGATE', url })
  const opened: string[] = []
  const follow = () => followPushLinks((path) => opened.push(path), page)
  const stop = follow()
  for (const data of [{ type: 'NAVIGATE', url: '/messages/3' }, { type: 'NAVIGATE' }, null]) click(data)
  stop()
  follow()()
  expect(opened).toEqual(['/messages/2', '/messages/3'])
})
