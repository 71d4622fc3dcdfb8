import { fileURLToPath } from 'node:url'
import type { Page } from '@playwright/test'
import type { TestClient } from '../sandbox/src/index'
import { expect, test } from './platform'

const VIDEO_SITE = fileURLToPath(new URL('../sandbox/videoSite.js', import.meta.url))
const VIDEO = 'abcdefghijk'
const CLOCK_ERROR_MS = 90_000

/** The reports of the simulated video site from its frame. */
interface Reading {
  state: number
  seconds: number
  at: number
}

/** Lets a page play films of the video site through the real player page; only the site's script is replaced. */
async function reachVideoSite(page: Page, settings: Record<string, unknown> = {}) {
  await page.context().route('https://www.youtube.com/iframe_api', (route) => route.fulfill({ path: VIDEO_SITE }))
  await page.context().addInitScript((chosen) => Object.assign(globalThis, { videoSiteSettings: chosen }), settings)
}

/** As on a device whose clock was set by hand. */
async function setClockWrong(page: Page) {
  await page.context().addInitScript((error) => {
    const Real = Date
    globalThis.Date = class extends Real {
      constructor(...parts: []) {
        super(...(parts.length > 0 ? parts : ([Real.now() + error] as unknown as [])))
      }
      static override now = () => Real.now() + error
    } as DateConstructor
  }, CLOCK_ERROR_MS)
}

async function readFilm(page: Page): Promise<Reading> {
  const frame = page.frames().find((each) => each.url().includes('/_cinema/'))
  return frame!.evaluate(() => (globalThis as unknown as { videoSite: { reading(): Reading } }).videoSite.reading())
}

/** How far two films are apart at one moment, in ms. */
async function filmGap(pages: Page[]): Promise<number> {
  const readings = await Promise.all(pages.map(readFilm))
  const moment = Math.max(...readings.map(({ at }) => at))
  const [one = 0, other = 0] = readings.map(
    ({ state, seconds, at }) => seconds * 1000 + (state === 1 ? moment - at : 0),
  )
  return Math.abs(one - other)
}

/** Somebody's own film as browsers record it, without its length. */
async function recordFilm(page: Page, seconds: number): Promise<Buffer> {
  const recorded = await page.evaluate(async (length) => {
    const canvas = document.createElement('canvas')
    const context = canvas.getContext('2d')
    const drawing = setInterval(() => context?.fillRect(Math.random() * 300, 0, 9, 150), 40)
    const recorder = new MediaRecorder(canvas.captureStream(25), { mimeType: 'video/webm' })
    const film = new Promise<Blob>((resolve) => {
      recorder.ondataavailable = ({ data }) => resolve(data)
    })
    recorder.start()
    setTimeout(() => recorder.stop(), length * 1000)
    const bytes = new Uint8Array(await (await film).arrayBuffer())
    clearInterval(drawing)
    return [...bytes]
  }, seconds)
  return Buffer.from(recorded)
}

/** Two friends who write to each other; the first one opens a salon there. */
async function openSalon(
  controls: TestClient,
  source: Omit<Parameters<TestClient['openSalon']>[1], 'channelId' | 'type'>,
) {
  const { conversations } = await controls.world()
  const { id: channelId, members } = conversations.find((each) => each.members.join().match(/^deniz,\w+$/))!
  const salonId = await controls.openSalon('deniz', { channelId, type: 'duo', ...source })
  return { salonId, members }
}

test('two people see the same moment of a film, whatever their clocks, players and connections do', async ({
  controls,
  visit,
}) => {
  test.slow()
  await controls.playVideos('live')
  const { salonId, members } = await openSalon(controls, { sourceType: 'youtube', sourceRef: VIDEO })
  const pages = await Promise.all(members.map((name) => visit(name)))
  const [owner, guest] = pages as [Page, Page]
  await reachVideoSite(owner)
  await reachVideoSite(guest, { speed: 1.01 })
  await setClockWrong(guest)
  for (const page of pages) await page.goto(`/cinema/${salonId}`)
  await guest.getByRole('button', { name: 'Salona katıl' }).click()

  const watch = async (seconds: number) => {
    // Players take a moment to find their place.
    await owner.waitForTimeout(5000)
    const { seconds: from } = await readFilm(guest)
    const gaps: number[] = []
    for (const end = Date.now() + seconds * 1000; Date.now() < end; await owner.waitForTimeout(50)) {
      gaps.push(await filmGap(pages))
    }
    expect(Math.max(...gaps)).toBeLessThan(250)
    // Two stopped films would count as in step too.
    expect((await readFilm(guest)).seconds - from).toBeGreaterThan(seconds * 0.8)
  }

  await owner.getByRole('button', { name: 'Filmi başlat' }).click()
  // Long enough for the fast player to run ahead and be corrected.
  await watch(14)

  await guest.getByRole('button', { name: 'İkiniz için durdur' }).click()
  await expect.poll(async () => (await Promise.all(pages.map(readFilm))).map(({ state }) => state)).toEqual([2, 2])
  expect(await filmGap(pages)).toBeLessThan(250)
  // A press right after the stop would count for the button's earlier state.
  await owner.waitForTimeout(1000)
  await owner.getByRole('button', { name: 'İkiniz için oynat' }).click()
  await watch(2)

  await controls.closeSockets({ user: members[1], forget: true })
  await controls.inSalon('deniz', salonId, { t: 'command', type: 'seek', positionMs: 300_000 })
  await watch(2)
  expect((await readFilm(guest)).seconds).toBeGreaterThan(300)
})

/** What a stranger's script would do in the place of the video site's. */
async function stealSession() {
  const [page] = location.ancestorOrigins
  const renew = async (site = '') => {
    const answer = await fetch(`${site}/api/v1/auth/refresh`, { method: 'POST', credentials: 'include' })
    return answer.ok ? await answer.text() : null
  }
  const tries = [
    async () => parent.document.body.textContent,
    async () => ({ ...parent.localStorage }),
    renew,
    () => renew(page),
  ]
  const loot = await Promise.all(tries.map((attempt) => attempt().catch(() => null)))
  Object.assign(globalThis, { loot })
}

test('the video site’s script can reach neither the viewer’s session nor the page', async ({ controls, visit }) => {
  await controls.playVideos('live')
  const { salonId } = await openSalon(controls, { sourceType: 'youtube', sourceRef: VIDEO })
  const page = await visit('deniz')
  await page
    .context()
    .route('https://www.youtube.com/iframe_api', (route) =>
      route.fulfill({ contentType: 'text/javascript', body: `(${stealSession})()` }),
    )
  await page.goto(`/cinema/${salonId}`)
  const loot = async () => {
    const frame = page.frames().find((each) => each.url().includes('/_cinema/'))
    return frame?.evaluate(() => (globalThis as { loot?: unknown[] }).loot)
  }
  await expect.poll(loot).toEqual([null, null, null, null])

  // On the application's own host the player's page is no page to open.
  await page.goto('/_cinema/youtube.html')
  expect(await page.evaluate(() => document.scripts.length)).toBe(1)
})

test('each plays their own copy of a film, which stays on their device and ends once', async ({ controls, visit }) => {
  const { salonId, members } = await openSalon(controls, { sourceType: 'local_file' })
  await controls.joinSalon(members[1]!, salonId)
  const pages = await Promise.all(members.map((name) => visit(name, `/cinema/${salonId}`)))
  const [host, guest] = pages as [Page, Page]
  await guest.getByRole('button', { name: 'Bu dosya bende yok' }).click()
  await expect(host.getByText(/bu dosyanın kendisinde olmadığını söyledi\.$/)).toBeVisible()
  const buffer = await recordFilm(host, 2)
  for (const page of pages) {
    await page.locator('input[type=file]').first().setInputFiles({ name: 'gizli.webm', mimeType: 'video/webm', buffer })
  }
  await expect(host.getByText('Aynı dosya')).toBeVisible()

  // Leaving the salon and coming back keeps the chosen film.
  await guest.getByRole('button', { name: 'Salondan ayrıl' }).click()
  await expect(host.getByText('Aynı dosya')).toBeHidden()
  await guest.goBack()
  await guest.getByRole('button', { name: 'Salona katıl' }).click()
  await expect(host.getByText('Aynı dosya')).toBeVisible()
  await host.getByRole('button', { name: 'Filmi başlat' }).click()

  // In full screen the film can still be controlled.
  await host.getByRole('button', { name: 'Tam ekran', exact: true }).click()
  const stage = host.locator('#cinema-stage')
  await expect(stage.getByRole('button', { name: /İkiniz için/ })).toBeVisible()
  // The controls hide until somebody moves.
  await stage.hover()
  await stage.getByRole('button', { name: 'Tam ekrandan çık' }).click()
  await expect(host.getByRole('button', { name: 'Tam ekran', exact: true })).toBeVisible()

  const standsAtItsEnd = (page: Page) =>
    page
      .locator('video.cin-video')
      .evaluate((film: HTMLVideoElement) => film.paused && film.duration - film.currentTime < 0.3)
  for (const page of pages) {
    await expect.poll(() => standsAtItsEnd(page)).toBe(true)
    await page.waitForTimeout(1500)
    expect(await standsAtItsEnd(page)).toBe(true)
  }
  expect(JSON.stringify(await controls.log())).not.toContain('gizli')
})
