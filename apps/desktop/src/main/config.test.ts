/*
 * Runs `resolveConfig` on small sets of sources and compares the addresses it picks. The first
 * table covers the servers and the development address, the second the release feed, whose rules
 * are stricter. Each case goes through `resolve`, which fills in a packaged build with known
 * addresses unless told otherwise.
 */
import { expect, test } from 'vitest'
import { PRODUCTION_DEFAULTS, resolveConfig } from './config'

/**
 * These differ from the production defaults, so a result shows which source it came from.
 */
const BUILD = {
  apiUrl: 'https://api.shipped.example',
  gatewayUrl: 'wss://api.shipped.example/gateway',
  siteUrl: 'https://shipped.example',
  updateFeedUrl: 'https://shipped.example/downloads/desktop',
}

const resolve = (env: Record<string, string>, file: unknown = null, build: unknown = BUILD, packaged = true) =>
  resolveConfig(env, file, build, packaged)

// Only the fields named in a row are compared. In the second, the space and the slash are cut from
// the address, `http:` becomes `ws:`, and the site still comes from the build. The `[]` further
// down is no usable file and counts as empty.
test.each([
  ['a build that says nothing goes to the production servers', resolve({}, null, null), PRODUCTION_DEFAULTS],
  [
    'the gateway follows a server chosen by hand',
    resolve({ KELVA_API_URL: 'http://127.0.0.1:4600/ ' }),
    {
      apiUrl: 'http://127.0.0.1:4600',
      gatewayUrl: 'ws://127.0.0.1:4600/gateway',
      siteUrl: BUILD.siteUrl,
    },
  ],
  [
    'a path of the REST interface is not the gateway’s',
    resolve({ KELVA_API_URL: 'https://a.example/v2' }),
    {
      gatewayUrl: 'wss://a.example/gateway',
    },
  ],
  [
    'a gateway given with the server stays',
    resolve({}, { apiUrl: 'https://a.example', gatewayUrl: 'wss://g.example/' }),
    {
      gatewayUrl: 'wss://g.example',
    },
  ],
  ['an unusable address leaves the word to the next source', resolve({ KELVA_API_URL: 'ftp://a.example' }, []), BUILD],
  [
    'a packaged build shows no development server',
    resolve({ KELVA_DEV_URL: 'http://localhost:5173' }),
    { devUrl: null },
  ],
  [
    'an unpackaged one does',
    resolve({ KELVA_DEV_URL: 'http://localhost:5173/' }, null, null, false),
    {
      devUrl: 'http://localhost:5173',
    },
  ],
])('%s', (_, config, expected) => expect(config).toMatchObject(expected))

// The empty text and `nowhere` are values, so the search stops at them and the result is null,
// although the next source has a good address.
test.each([
  ['the build names it', {}, null, BUILD.updateFeedUrl],
  ['an empty variable turns updating off', { UPDATE_FEED_URL: '' }, { updateFeedUrl: 'https://f.example' }, null],
  ['so does a broken one', { KELVA_UPDATE_FEED_URL: 'nowhere' }, null, null],
  ['the person’s file goes before the build', {}, { updateFeedUrl: 'https://f.example' }, 'https://f.example'],
  ['programs never come over a line that others can change', { UPDATE_FEED_URL: 'http://f.example' }, null, null],
  ['except from this very computer', { UPDATE_FEED_URL: 'http://[::1]:9000/' }, null, 'http://[::1]:9000'],
])('release feed: %s', (_, env, file, expected) => expect(resolve(env, file).updateFeedUrl).toBe(expected))
