/** The page inside its hosts: the desktop window, the phone shell, and the browser with the service worker. */
import { cp, readFile, rm, writeFile } from 'node:fs/promises'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { join } from 'node:path'
import type { BrowserContextOptions, Page } from '@playwright/test'
import { createSandbox, SAMPLE_PASSWORD } from '../sandbox/src/index'
import { DIST } from '../scripts/prepare.mjs'
import { placeDesktopHost, placePhoneShell } from './hostStandIns'
import { expect, PHONE, test, watchFaults } from './platform'

/** Neither host lets the page have a service worker. */
const HOSTED: BrowserContextOptions = { serviceWorkers: 'block' }

const emit = (page: Page, event: string, payload?: unknown) =>
  page.evaluate(([name, value]) => hostStandIn.emit(name as string, value), [event, payload])

/** What the page has told its host through one member. */
const told = (page: Page, member: string) =>
  page.evaluate((name) => hostStandIn.calls.filter(([called]) => called === name).map(([, value]) => value), member)

// ── The desktop window ──────────────────────────────────────────────────────────────────────────────────────────────

test('a link that starts the desktop application opens, and the window’s buttons work above a dialog', async ({
  visit,
  controls,
}) => {
  const { communities } = await controls.world()
  const [{ id, channels }] = Object.values(communities) as [(typeof communities)[string]]
  const path = `/c/${id}/${Object.values(channels).at(-1)}`
  const page = await visit('deniz', '/home', HOSTED)
  await page.addInitScript(placeDesktopHost, {
    waitingLinks: [path],
    answers: {
      'screen.getSources': [
        { id: 'screen:1', name: 'Display', kind: 'screen', thumbnail: '', appIcon: null },
        { id: 'window:7', name: 'Notlar', kind: 'window', thumbnail: '', appIcon: null },
      ],
    },
  })
  await page.reload()
  await expect(page).toHaveURL(path)

  const titleBar = page.getByRole('banner').filter({ has: page.getByRole('button', { name: 'Küçült' }) })
  await emit(page, 'window.onState', { maximized: true, canGoBack: true })
  await titleBar.getByRole('button', { name: 'Önceki boyut' }).click()
  await titleBar.getByRole('button', { name: 'Geri', exact: true }).click()
  await emit(page, 'updates.onState', { phase: 'downloaded', version: '2.0' })
  await titleBar.getByRole('button', { name: 'Güncelleme hazır' }).press('Enter')

  await emit(page, 'screen.onPickRequest')
  const picker = page.getByRole('dialog', { name: 'Ekranını paylaş' })
  await expect(picker.getByRole('radio', { name: 'Ekran 1' })).toBeChecked()
  // Hidden from assistive technology while the dialog has the focus, as all that is around it.
  await page.getByTitle('Küçült').click()
  await expect(picker).toBeVisible()
  for (const member of ['window.maximize', 'window.goBack', 'updates.install', 'window.minimize']) {
    expect(await told(page, member), member).toHaveLength(1)
  }

  await page.keyboard.press('Escape')
  await expect(picker).toBeHidden()
  expect(await told(page, 'screen.cancel')).toHaveLength(1)
  await emit(page, 'screen.onPickRequest')
  await picker.getByRole('tab', { name: 'Uygulamalar' }).click()
  await expect(picker.getByRole('button', { name: 'Yayına başla' })).toBeDisabled()
  await picker.getByRole('radio', { name: 'Notlar' }).dblclick()
  await expect(picker).toBeHidden()
  expect(await told(page, 'screen.select')).toEqual([{ sourceId: 'window:7', audio: true }])
  expect(await told(page, 'screen.cancel')).toHaveLength(1)
})

test('the tray shows the user, and changes what others see', async ({ visit, controls }) => {
  const page = await visit('deniz', '/home', HOSTED)
  await page.addInitScript(placeDesktopHost, {
    answers: { 'activity.current': { name: 'Mangala', process: 'mangala', startedAt: 5 } },
  })
  await page.reload()
  const friend = await visit('ece')
  await expect(friend.getByText('Mangala oynuyor').first()).toBeVisible()

  await emit(page, 'tray.onAction', { type: 'status', status: 'dnd' })
  await emit(page, 'tray.onAction', { type: 'toggleMute' })
  await expect
    .poll(async () => (await told(page, 'tray.setState')).at(-1))
    .toMatchObject({
      signedIn: true,
      status: 'dnd',
      micOff: true,
    })
  const { frames } = await controls.log()
  expect(frames.filter(({ user, op }) => user === 'deniz' && op === 3).at(-1)?.d).toEqual({ status: 'dnd' })
})

// ── The phone shell ─────────────────────────────────────────────────────────────────────────────────────────────────

test('links and pushes lead into the phone app, and the status bar follows the theme', async ({ visit, controls }) => {
  const { conversations } = await controls.world()
  const conversation = conversations.find(({ members }) => members.includes('deniz'))?.id
  const page = await visit('deniz', '/home', { ...PHONE, ...HOSTED })
  await page.addInitScript(placePhoneShell, {
    openedBy: 'KELVA://u/ece',
  })
  await page.reload()
  await expect(page).toHaveURL('/u/ece')
  await expect(page.locator('html')).toHaveAttribute('data-app', 'android')

  await emit(page, 'pushOpened', { url: '//evil.example' })
  await emit(page, 'deepLink', { url: 'kelva:settings/account' })
  await emit(page, 'pushOpened', { url: `/messages/${conversation}` })
  await expect(page).toHaveURL(`/messages/${conversation}`)

  await page.evaluate(() => document.documentElement.setAttribute('data-theme', 'light'))
  await expect
    .poll(() => told(page, 'setStatusBarStyle'))
    .toEqual([
      { style: 'light', background: expect.stringMatching(/^#[0-9A-F]{6}$/) },
      { style: 'dark', background: expect.stringMatching(/^#[0-9A-F]{6}$/) },
    ])
})

// ── The browser ─────────────────────────────────────────────────────────────────────────────────────────────────────

test('a page that arrives in pieces starts all the same, and shows nothing before its styles', async ({ page }) => {
  const html = await readFile(join(DIST, 'index.html'), 'utf8')
  const cut = html.indexOf('<title>')
  const slow = createServer((_, answer) => {
    answer.setHeader('content-type', 'text/html').write(html.slice(0, cut))
    setTimeout(() => answer.end(html.slice(cut)), 1000)
  }).listen(0, '127.0.0.1')
  await new Promise((resolve) => slow.once('listening', resolve))
  const { port } = slow.address() as AddressInfo
  await page.route('**/login', (route) => route.continue({ url: `http://127.0.0.1:${port}/` }))
  let isStyled = false
  await page.route('**/index-*.css', async (route) => {
    await new Promise((resolve) => setTimeout(resolve, 4000))
    isStyled = true
    await route.continue()
  })
  await page.goto('/login', { waitUntil: 'commit' })
  await expect(page.getByRole('heading', { name: 'Tekrar hoş geldin' })).toBeVisible()
  expect(isStyled).toBe(true)
  slow.close()
})

test('without a network there is an offline page, in the application’s language', async ({ browser }) => {
  const site = await createSandbox({ staticDir: DIST })
  const page = await browser.newPage({ baseURL: site.url })
  await page.goto('/login')
  await page.evaluate(() => localStorage.setItem('kelva.locale', 'en'))
  await page.waitForFunction(() => navigator.serviceWorker.controller !== null)

  await site.close()
  await page.goto('/register')
  await expect(page).toHaveTitle("KELVA · You're offline")
  await page.getByRole('button', { name: 'Try again' }).click()
  await expect(page.getByRole('status')).toHaveText('Still offline.')

  const back = await createSandbox({ port: site.port, staticDir: DIST })
  await expect(page.getByRole('heading', { name: 'Create your account' })).toBeVisible()
  await page.context().close()
  await back.close()
})

test('a new version waits until the user takes it, and cleans up after the old one', async ({ browser }, testInfo) => {
  const folder = testInfo.outputPath('site')
  await cp(DIST, folder, { recursive: true })
  const site = await createSandbox({ staticDir: folder })
  const page = await browser.newPage({ baseURL: site.url })
  await page.clock.install()
  await page.goto('/login')
  await page.waitForFunction(() => navigator.serviceWorker.controller !== null)
  await page.clock.fastForward('02:00')

  const worker = join(folder, 'sw.js')
  await writeFile(worker, (await readFile(worker, 'utf8')).replace(/-\d{14}/g, '-20990101000000'))
  // The compressed copies are still those of the old version.
  await Promise.all(['.br', '.gz'].map((ending) => rm(worker + ending, { force: true })))
  await page.evaluate(async () => (await navigator.serviceWorker.getRegistration())?.update())
  const reloaded = page.waitForEvent('load')
  await page.getByRole('button', { name: 'Yenile' }).click()
  await reloaded
  const caches = () => page.evaluate(() => window.caches.keys())
  await expect.poll(async () => (await caches()).every((name) => name.endsWith('-20990101000000'))).toBe(true)
  await page.context().close()
  await site.close()
})

test('a clicked push message leads the open page to its conversation', async ({ browser, platform, controls }) => {
  const { conversations } = await controls.world()
  const url = `/messages/${conversations.find(({ members }) => members.includes('deniz'))?.id}`
  const context = await browser.newContext({ baseURL: platform.url, permissions: ['notifications'] })
  await context.request.post('/api/v1/auth/login', {
    data: { login: 'deniz', password: SAMPLE_PASSWORD, platform: 'web' },
  })
  const page = await context.newPage()
  await page.goto('/home')
  await page.waitForFunction(() => navigator.serviceWorker.controller !== null)
  const [worker] = context.serviceWorkers()
  // Not every headless browser keeps notifications, so the worker's own are shown to the test and clicked by it.
  await worker?.evaluate(async (path) => {
    const scope = globalThis as unknown as {
      registration: ServiceWorkerRegistration
      PushEvent: new (type: string, init: object) => Event
    }
    const shown = new Promise<NotificationOptions>((resolve) => {
      scope.registration.showNotification = async (_title, options = {}) => resolve(options)
    })
    const data = JSON.stringify({ title: 'Ece', body: 'Selam!', tag: '7', url: path })
    dispatchEvent(new scope.PushEvent('push', { data }))
    const notification = { ...(await shown), close: () => {} }
    dispatchEvent(Object.assign(new Event('notificationclick'), { notification, waitUntil: () => {} }))
  }, url)
  await expect(page).toHaveURL(url)
  await context.close()
})

test('if a server sends no content security policy, the page’s own one keeps foreign code out', async ({
  browser,
  baseURL,
  controls,
}) => {
  const { communities } = await controls.world()
  const { id, channels } = communities['Kod Kahvesi']!
  await controls.joinVoice('ece', channels.Mola!, { camera: true, speaks: true })
  // The browser does not count a page that the test itself serves as one from this computer.
  const context = await browser.newContext({ ...HOSTED, baseURL, permissions: ['local-network-access'] })
  await context.route(/\/c\/\d+\/\d+$/, (route) => route.fulfill({ path: join(DIST, 'index.html') }))
  await context.request.post('/api/v1/auth/login', { data: { login: 'deniz', password: SAMPLE_PASSWORD } })
  const refused = watchFaults(context)
  const page = await context.newPage()
  await page.goto(`/c/${id}/${channels.Mola}`)
  await page.getByRole('button', { name: 'Sese katıl' }).click()
  await page.getByRole('button', { name: 'Devam et' }).click()
  await expect(page.getByRole('group', { name: 'Ece Yıldız' }).locator('video')).toBeVisible()
  expect(refused).toEqual([])
  await page.evaluate(() => document.body.insertAdjacentHTML('beforeend', '<img src="x:" onerror="alert(1)">'))
  await expect.poll(() => refused.some((message) => message.includes('inline event handler'))).toBe(true)
  await context.close()
})
