/** What every journey uses: a platform of its own for each worker, and people who are already signed in. */
import { spawnSync } from 'node:child_process'
import { availableParallelism } from 'node:os'
import { type BrowserContext, type BrowserContextOptions, test as base, expect, type Page } from '@playwright/test'
import { createSandbox, SAMPLE_CODE, SAMPLE_PASSWORD, type Sandbox, TestClient } from '../sandbox/src/index'
import { DIST } from '../scripts/prepare.mjs'

export const PHONE: BrowserContextOptions = { viewport: { width: 390, height: 844 }, isMobile: true, hasTouch: true }

/**
 * Faults that no journey may meet: anything that the page's content security policy refuses, since the desktop host has
 * the same one, and texts that a screen has forgotten to load.
 */
export function watchFaults(context: BrowserContext) {
  const faults: string[] = []
  context.on('console', (message) => {
    if (/Content Security Policy|Forgotten texts/.test(message.text())) faults.push(message.text())
  })
  return faults
}

/** Some Chromium versions allow the fake microphone without asking. Here the page has to ask, as for a real one. */
function askForMicrophone() {
  const { query } = Permissions.prototype
  Permissions.prototype.query = async function (wanted) {
    const status = await query.call(this, wanted)
    const isMicrophone = (wanted.name as string) === 'microphone'
    return isMicrophone ? Object.defineProperty(status, 'state', { value: 'prompt' }) : status
  }
}

interface Journey {
  /** The test controls of this worker's platform; the sample world is fresh for every test. */
  controls: TestClient
  /** Opens a browser of its own for one of the sample people, signed in, at an in-app path. */
  visit: (username: string, path?: string, options?: BrowserContextOptions) => Promise<Page>
}

/**
 * Keeps a worker, with its browsers, on two cores: a journey whose threads move among all cores takes half as long
 * again. Without `taskset` they still move.
 */
function stayOnTwoCores(worker: number) {
  const first = (2 * worker) % (availableParallelism() - 1)
  spawnSync('taskset', ['-acp', `${first}-${first + 1}`, `${process.pid}`])
}

export const test = base.extend<Journey, { platform: Sandbox; cores: undefined }>({
  cores: [
    // biome-ignore lint/correctness/noEmptyPattern: Playwright reads a fixture's needs from this pattern
    async ({}, use, { parallelIndex, project }) => {
      // Sound and pictures have to arrive in time.
      if (project.name !== 'media') stayOnTwoCores(parallelIndex)
      await use(undefined)
    },
    { scope: 'worker', auto: true },
  ],
  platform: [
    // biome-ignore lint/correctness/noEmptyPattern: Playwright reads a fixture's needs from this pattern
    async ({}, use) => {
      const platform = await createSandbox({ port: 0, staticDir: DIST, testControls: true })
      await use(platform)
      await platform.close()
    },
    { scope: 'worker' },
  ],
  baseURL: async ({ platform }, use) => use(platform.url),
  controls: [
    async ({ platform }, use) => {
      const controls = new TestClient(platform.url)
      await controls.reset()
      await use(controls)
    },
    { auto: true },
  ],
  context: async ({ context }, use) => {
    const faults = watchFaults(context)
    await use(context)
    expect(faults).toEqual([])
  },
  visit: async ({ browser, platform, contextOptions }, use) => {
    const contexts: BrowserContext[] = []
    const faults: string[][] = []
    await use(async (username, path = '/home', options = {}) => {
      const context = await browser.newContext({ ...contextOptions, baseURL: platform.url, ...options })
      contexts.push(context)
      faults.push(watchFaults(context))
      const answer = await context.request.post('/api/v1/auth/login', {
        data: { login: username, password: SAMPLE_PASSWORD, platform: 'web' },
      })
      expect(answer.ok()).toBe(true)
      const { kind, ticket } = await answer.json()
      if (kind === 'mfa') {
        const second = await context.request.post('/api/v1/auth/mfa/totp', { data: { ticket, code: SAMPLE_CODE } })
        expect(second.ok()).toBe(true)
      }
      await context.addInitScript(askForMicrophone)
      const page = await context.newPage()
      await page.goto(path)
      return page
    })
    await Promise.all(contexts.map((context) => context.close()))
    expect(faults.flat()).toEqual([])
  },
})

/** Keeps files back from a page until the returned function is called, which fails when nobody has asked for them. */
export async function holdBack(page: Page, files: RegExp): Promise<() => Promise<void>> {
  let letThrough = () => {}
  let isAsked = false
  const mayCome = new Promise<void>((resolve) => {
    letThrough = resolve
  })
  await page.route(files, (route) => {
    isAsked = true
    return mayCome.then(() => route.continue())
  })
  return async () => {
    await expect.poll(() => isAsked, `nothing like ${files} was held back`).toBe(true)
    letThrough()
  }
}

/**
 * Runs in the page, and does what browsers do that translate it: each text is replaced by an element, also those that come
 * later. The words stay, so that a journey finds them.
 */
export function translateTexts() {
  const translate = () => {
    const all = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT)
    const texts: Text[] = []
    while (all.nextNode()) texts.push(all.currentNode as Text)
    for (const text of texts) {
      if (text.parentElement!.closest('font, script, style, textarea') || !text.data.trim()) continue
      const translation = document.createElement('font')
      translation.append(document.createElement('font'))
      translation.firstElementChild!.textContent = text.data
      text.replaceWith(translation)
    }
  }
  const whenever = new MutationObserver(() => document.body && translate())
  whenever.observe(document, { childList: true, characterData: true, subtree: true })
  if (document.body) translate()
}

/** Somebody who uses the platform without a browser. */
export async function callAs(url: string, login: string) {
  const call = async (method: string, path: string, body?: unknown, token = '') => {
    const headers = { 'content-type': 'application/json', authorization: `Bearer ${token}` }
    const answer = await fetch(`${url}/api/v1${path}`, {
      method,
      headers,
      body: body ? JSON.stringify(body) : undefined,
    })
    expect(answer.ok).toBe(true)
    return answer.json()
  }
  const { accessToken } = await call('POST', '/auth/login', { login, password: SAMPLE_PASSWORD, platform: 'web' })
  return (method: string, path: string, body?: unknown) => call(method, path, body, accessToken)
}

/** Picks up what has the focus. Arrow keys move it then, but the page hears them only a moment later. */
export async function pickUp(page: Page) {
  await page.keyboard.press('Space')
  await page.evaluate(() => new Promise((resolve) => setTimeout(resolve)))
}

/** Somebody who writes without a browser. */
export async function writerAs(controls: TestClient, login: string) {
  const call = await callAs(controls.url, login)
  return (channelId: string, content: string): Promise<{ id: string }> =>
    call('POST', `/channels/${channelId}/messages`, { content })
}

/** Changes settings as another device of the same person would. */
export async function changeSettings(url: string, login: string, settings: unknown) {
  const call = await callAs(url, login)
  await call('PATCH', '/users/@me/settings', settings)
}

export { expect }
