/*
 * Checks the decisions behind the service worker without starting one: which source answers a
 * request, what a push message turns into, and which app identities are published for links. Each
 * test calls plain functions with literal input, so no browser, cache or network takes part.
 */
import { expect, test } from 'vitest'
import { linkAssociations } from './linkAssociations'
import { pushNotification } from './pushNotification'
import { swStrategy } from './strategy'

/**
 * Stands in for the worker's own origin; the cases append their path and query to it.
 */
const ORIGIN = 'https://kelva.example'

// The order of the checks decides the close cases. A `token` parameter bypasses even under
// `/assets/`, while `broken` is none of the signed names and changes nothing. Precached paths must
// match whole, so `/icons/icon-192.png/more` falls through to `bypass`.
test.each([
  ['bypass', '/api/v1/users/@me'],
  ['bypass', '/gateway'],
  ['bypass', '/assets/a.js?v=1&token=x'],
  ['asset', '/assets/a.js?broken=1'],
  ['asset', '/assets/index-1a2b.js'],
  ['precached', '/icons/icon-192.png'],
  ['bypass', '/icons/icon-192.png/more'],
  ['bypass', '/apis/x'],
])('%s: %s', (strategy, url) => {
  const request = { method: 'GET', mode: 'no-cors', url: ORIGIN + url } as const
  expect(swStrategy(request, ORIGIN)).toBe(strategy)
  // The same address bypasses once the method is not GET or the origin is a foreign one, whatever
  // the table says.
  expect(swStrategy({ ...request, method: 'POST' }, ORIGIN)).toBe('bypass')
  expect(swStrategy(request, 'https://other.example')).toBe('bypass')
})

test('pages come from the network first, unless they belong to the server', () => {
  // `/apis` counts as a page because the server pattern wants a slash or the end right after
  // `api`.
  const visit = (path: string) => swStrategy({ method: 'GET', mode: 'navigate', url: ORIGIN + path }, ORIGIN)
  expect(['/home', '/apis', '/files/a.pdf', '/reset?token=abc'].map(visit)).toEqual([
    'navigate',
    'navigate',
    'bypass',
    'bypass',
  ])
})

// The last case fails every check at once: an empty title, an address outside the application, an
// icon without https, and `renotify` without a tag.
test.each([null, 'text', {}, { title: '', url: '//evil.example', icon: 'http://a.example/a.png', renotify: true }])(
  'a push message of %o still shows something harmless',
  (message) =>
    expect(pushNotification(message)).toMatchObject({
      title: 'KELVA',
      options: { icon: '/icons/icon-192.png', renotify: false, data: { url: '/home' } },
    }),
)

// The title of 200 characters is cut to 120 and the body of 400 to 300; `renotify: 1` becomes
// `true`, since a tag is present.
test('a long push message is cut, and leads to its page', () => {
  const { title, options } = pushNotification({
    title: 'b'.repeat(200),
    body: 'c'.repeat(400),
    tag: '7',
    renotify: 1,
    ts: 5,
    url: '/messages/7',
    kind: 'dm',
  })
  expect([title.length, options.body?.length]).toEqual([120, 300])
  expect(options).toMatchObject({ tag: '7', renotify: true, timestamp: 5, data: { url: '/messages/7', kind: 'dm' } })
})

test('phones learn which app opens the links, or that none does', () => {
  const named = linkAssociations({
    KELVA_IOS_APP_ID: 'TEAM.app',
    KELVA_ANDROID_PACKAGE: 'app',
    KELVA_ANDROID_FINGERPRINTS: 'AA:BB, CC:DD,',
  })
  // Relies on the order of the returned entries: Apple's first, then Android's.
  const [apple = '', android = ''] = Object.values(named)
  expect(JSON.parse(apple).applinks.details[0]).toMatchObject({ appIDs: ['TEAM.app'] })
  expect(JSON.parse(android)[0].target).toMatchObject({
    package_name: 'app',
    sha256_cert_fingerprints: ['AA:BB', 'CC:DD'],
  })
  // A package without usable fingerprints throws, be they undefined, empty or blank. With no
  // identities at all, the result is empty lists instead.
  for (const missing of [undefined, '', ' ']) {
    const identities = { KELVA_ANDROID_PACKAGE: 'app', KELVA_ANDROID_FINGERPRINTS: missing }
    expect(() => linkAssociations(identities)).toThrow('FINGERPRINTS')
  }
  expect(Object.values(linkAssociations({}))).toEqual(['{"applinks":{"details":[]}}', '[]'])
})
