// @vitest-environment node
import { mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { policyTag } from '@kelva/shared/contentPolicy'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { createAppProtocolHandler } from './appProtocol'

/**
 * Both are set once before the tests and shared by them; the tests only read.
 */
let folder: string
let serve: ReturnType<typeof createAppProtocolHandler>

beforeAll(() => {
  folder = mkdtempSync(join(tmpdir(), 'kelva-'))
  for (const path of ['web/assets', 'pages']) mkdirSync(join(folder, path), { recursive: true })
  // `secret` lies beside the two served folders, so a path that climbs out of either one would
  // reach it. The start page carries a policy tag, which has to be gone from the answer.
  const files = {
    'web/index.html': `${policyTag('the build’s policy')}start`,
    'web/assets/a.JS': 'code',
    'pages/splash.html': 'splash',
    secret: 'secret',
  }
  for (const [name, content] of Object.entries(files)) writeFileSync(join(folder, name), content)
  serve = createAppProtocolHandler({
    webRoot: join(folder, 'web'),
    desktopRoot: join(folder, 'pages'),
    policy: 'the policy',
    // Reading a file that does not exist throws here, and the handler has to turn that into its
    // 404 as well.
    fetchFile: async (url) => new Response(readFileSync(fileURLToPath(url))),
  })
})
afterAll(() => rmSync(folder, { recursive: true }))

// `/c/12/34` has no extension and gets the start page as a route. `/u/ada.lovelace` seems to have
// the extension `.lovelace`, yet is a route too, because it lies below `u/`.
test.each([
  ['app://kelva/', 'start'],
  ['app://kelva/index.html?from=mail', 'start'],
  ['app://kelva/c/12/34', 'start'],
  ['app://kelva/u/ada.lovelace', 'start'],
  ['app://kelva/assets/a.JS', 'code'],
  ['app://kelva/_desktop/splash.html', 'splash'],
])('%s shows the %s', async (url, content) => {
  const answer = await serve({ url, method: 'GET' })
  // The exact text also proves that the policy tag was cut out: only `start` may remain.
  expect([answer.status, await answer.text()]).toEqual([200, content])
  expect(answer.headers.get('content-security-policy')).toBe('the policy')
})

// The URL parser keeps port 80 for a scheme it does not know, so the host reads `kelva:80` and
// does not match. The encoded slashes survive parsing as well and have to be refused by the
// handler itself.
test.each([
  ['a file that is not there', 'app://kelva/assets/b.js'],
  ['a small page that is not there', 'app://kelva/_desktop/c/12'],
  ['another host', 'app://other/'],
  ['a port', 'app://kelva:80/'],
  ['an encoded way up', 'app://kelva/..%2Fsecret'],
  ['the same for Windows', 'app://kelva/..%5csecret'],
  ['a way up from the small pages', 'app://kelva/_desktop/..%2f..%2fsecret'],
  ['a NUL', 'app://kelva/index%00'],
  ['a broken escape', 'app://kelva/%E0%A4%A'],
])('nothing is served for %s', async (_, url) => {
  const answer = await serve({ url, method: 'GET' })
  expect([answer.status, await answer.text()]).toEqual([404, 'Not found'])
})

test('only files with a hash of their content in the name are cached for good', async () => {
  // HEAD is enough, as it gets the same headers as GET without the body.
  const kept = async (url: string) => (await serve({ url, method: 'HEAD' })).headers.get('cache-control')
  expect(await kept('app://kelva/assets/a.JS')).toContain('immutable')
  expect(await kept('app://kelva/')).toBe('no-cache')
  // A method other than GET and HEAD gets the answer of a missing file, even for an address that
  // exists.
  expect((await serve({ url: 'app://kelva/', method: 'POST' })).status).toBe(404)
})
