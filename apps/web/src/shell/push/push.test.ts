/*
 * Tests switching push messages on and off, renewing them at a start, and the reasons for which a
 * device cannot be reached. `pageWith` stubs the browser's globals and the server's answer, then
 * loads the push module anew and returns it with its spies. The owner is read back through
 * `pushOwner`, so the tests see what would be stored for the next start.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { PushEnvironment } from './support'

/**
 * Unpadded and with both `-` and `_`, so a comparison with `KEY_BYTES` covers every step of
 * `urlBase64ToBytes`: 7 characters are padded to 8 and give 5 bytes.
 */
const KEY = 'AQID-_8'
const KEY_BYTES = [1, 2, 3, 251, 255]

const subscriptionOf = (key: number[] | null) => ({
  options: { applicationServerKey: key && new Uint8Array(key).buffer },
  endpoint: 'https://push.example/1',
  toJSON: () => ({ endpoint: 'https://push.example/1', keys: { p256dh: 'p', auth: 'a' } }),
  unsubscribe: vi.fn(async () => true),
})

/** A browser with this subscription, and a server with this answer about what it offers. */
async function pageWith({
  held = null as ReturnType<typeof subscriptionOf> | null,
  permission = 'granted',
  config = { push: { publicKey: KEY } } as object | Error,
  worker = true,
} = {}) {
  // Makes the imports below evaluate their modules again, so that no module state is left from an
  // earlier test. The globals have to be stubbed before those imports.
  vi.resetModules()
  const pushManager = {
    getSubscription: async () => held,
    subscribe: vi.fn(async () => subscriptionOf(KEY_BYTES)),
  }
  const registration = { pushManager }
  vi.stubGlobal('Notification', { permission, requestPermission: async () => permission })
  // The page delays the first installation, but not for callers that need the worker.
  let isInstalled = (_: typeof registration) => {}
  vi.stubGlobal('navigator', {
    userAgent: '',
    serviceWorker: {
      ready: new Promise((resolve) => (isInstalled = resolve)),
      // Registering is what settles `ready`. With `worker` false it stays pending, and only the
      // time limit in `workerRegistration` ends the wait.
      register: async () => worker && isInstalled(registration),
      getRegistration: async () => (worker ? registration : undefined),
    },
  })
  vi.stubGlobal(
    'fetch',
    vi.fn(async () => {
      if (config instanceof Error) throw config
      return Response.json(config)
    }),
  )
  const { api } = await import('../../core/server/api')
  // `push.ts` gets this same `api` object, because both imports come after the one reset.
  const post = vi.spyOn(api, 'post').mockResolvedValue({ id: '5' })
  return { ...(await import('./push')), post, pushManager }
}

// Vitest runs the function that the hook returns after each test.
beforeEach(() => () => vi.unstubAllGlobals())

test('a subscription for the same key is kept and told to the server again', async () => {
  const held = subscriptionOf(KEY_BYTES)
  const { enablePush, pushOwner, post, pushManager } = await pageWith({ held })
  await enablePush('1')
  expect([pushManager.subscribe.mock.calls.length, held.unsubscribe.mock.calls.length]).toEqual([0, 0])
  // `toJSON` above gives no `expirationTime`, for which `postSubscription` sends null.
  const body = { endpoint: 'https://push.example/1', keys: { p256dh: 'p', auth: 'a' }, expirationTime: null }
  expect(post).toHaveBeenCalledExactlyOnceWith('/users/@me/push-subscriptions', body)
  expect(pushOwner()).toBe('1')
})

test('a subscription for an older key is replaced by a new one', async () => {
  // One byte against five: `hasKey` fails on the length alone.
  const held = subscriptionOf([9])
  const { enablePush, pushManager } = await pageWith({ held })
  await enablePush('1')
  expect(held.unsubscribe).toHaveBeenCalled()
  expect(pushManager.subscribe).toHaveBeenCalledWith({
    userVisibleOnly: true,
    applicationServerKey: new Uint8Array(KEY_BYTES),
  })
})

test.each([
  ['server-off', { config: {} }],
  ['denied', { permission: 'denied' }],
  ['dismissed', { permission: 'default' }],
  ['no service worker', { worker: false }],
])('switching on fails with %s and leaves no owner', async (message, page) => {
  const { enablePush, pushOwner } = await pageWith(page)
  // Has to come before `enablePush`, whose wait for the worker would otherwise use a real timer of
  // 30 seconds.
  vi.useFakeTimers()
  // The expectation is attached before time moves on, so the rejection already has a handler when
  // it comes.
  const result = expect(enablePush('1')).rejects.toThrow(message)
  await vi.advanceTimersByTimeAsync(30_000)
  await result
  vi.useRealTimers()
  expect(pushOwner()).toBeNull()
})

test.each([
  ['is renewed', { held: subscriptionOf(KEY_BYTES) }, 1, '1'],
  ['is forgotten when its key is no longer used', { held: subscriptionOf([9]) }, 0, null],
  ['is forgotten without the permission', { permission: 'denied' }, 0, null],
  ['outlasts a server that cannot be reached', { config: new Error('offline') }, 0, '1'],
])('at a start, the registration %s', async (_, page, posts, owner) => {
  localStorage.setItem('kelva.push.user', '1')
  const { syncPushSubscription, pushOwner, post } = await pageWith(page)
  // The stored owner is user 1, so the call for user 2 returns before it posts or forgets
  // anything.
  await syncPushSubscription('2')
  expect([post.mock.calls.length, pushOwner()]).toEqual([0, '1'])
  await syncPushSubscription('1')
  expect([post.mock.calls.length, pushOwner()]).toEqual([posts, owner])
})

test.each([
  ['a browser ends its subscription even when the server cannot be told', undefined, true, null],
  ['a phone app, which has nothing else to end, says that messages will go on', { platform: 'ios' }, false, '1'],
])('%s', async (_, app, isOff, owner) => {
  localStorage.setItem('kelva.push.user', '1')
  // Set before `pageWith` loads the modules. The failed removal is swallowed in a browser, which
  // goes on to clear the owner; in the phone app it is thrown before that, so the owner stays.
  vi.stubGlobal('kelvaNative', app)
  const { disablePush, pushOwner } = await pageWith({ config: new Error('offline') })
  const ended = await disablePush({ id: '7' }).then(
    () => true,
    () => false,
  )
  expect([ended, pushOwner()]).toEqual([isOff, owner])
})

test('why a device cannot be reached', async () => {
  const { pushSupport } = await import('./support')
  const browser: PushEnvironment = {
    desktop: false,
    app: null,
    appPush: false,
    serviceWorker: true,
    pushApi: true,
    ios: false,
    standalone: false,
  }
  const reason = (fields: Partial<PushEnvironment>, webPush = true, appPush = false) => {
    const support = pushSupport({ ...browser, ...fields }, webPush, appPush)
    return support.ok || support.reason
  }
  expect([reason({}), reason({}, false), reason({ serviceWorker: false }), reason({ pushApi: false })]).toEqual([
    true,
    'server-off',
    'no-sw',
    'unsupported',
  ])
  // The missing push API is not the reason given here: an iOS page that is not installed is told
  // to install first.
  expect([reason({ ios: true, pushApi: false }), reason({ ios: true, standalone: true })]).toEqual([
    'ios-install',
    true,
  ])
  // Inside a phone app the web offer does not count: the first app cannot register at all, the
  // second can, but the server offers only web push.
  expect([reason({ app: 'android' }, true, true), reason({ app: 'android', appPush: true })]).toEqual([
    'unsupported',
    'server-off',
  ])
  expect([reason({ app: 'ios', appPush: true }, false, true), reason({ desktop: true })]).toEqual([true, 'desktop'])
})
