/** Counts objects of left voice rooms that stay in memory. */
import { fileURLToPath } from 'node:url'
import { chromium } from '@playwright/test'
import { createSandbox, SAMPLE_PASSWORD, TestClient } from '../../../../sandbox/src/index'
import { DIST, findChromium } from '../../../../scripts/prepare.mjs'

const STAYS = 10
const STAY_MS = 1500
const COLLECTIONS = 8
const COLLECTION_INTERVAL_MS = 300

const platform = await createSandbox({ port: 0, staticDir: DIST, testControls: true })
const browser = await chromium.launch({
  executablePath: findChromium() ?? undefined,
  args: [
    ...['--use-fake-device-for-media-stream', '--use-fake-ui-for-media-stream'],
    `--use-file-for-fake-audio-capture=${fileURLToPath(new URL('../../../../e2e/voice.wav', import.meta.url))}`,
  ],
})

type MeasuredPage = Window & { audioContexts: WeakRef<object>[]; rooms: WeakRef<object>[] }

try {
  const { communities } = await new TestClient(platform.url).world()
  const { id, channels } = Object.values(communities).find(({ channels }) => channels.Mola)!
  const context = await browser.newContext({ baseURL: platform.url, locale: 'tr-TR' })
  await context.request.post('/api/v1/auth/login', { data: { login: 'deniz', password: SAMPLE_PASSWORD } })
  await context.addInitScript(() => {
    localStorage.setItem('kelva.voice.prejoin', 'granted')
    const measured = window as unknown as MeasuredPage
    measured.audioContexts = []
    measured.rooms = []
    window.AudioContext = class extends AudioContext {
      constructor(options?: AudioContextOptions) {
        super(options)
        measured.audioContexts.push(new WeakRef(this))
      }
    }
    // Each room of the media client adds its own listener for new devices, which lives as long as the room.
    const { mediaDevices } = navigator
    const listen = mediaDevices.addEventListener.bind(mediaDevices)
    mediaDevices.addEventListener = (type: string, listener: EventListener, options?: AddEventListenerOptions) => {
      if (options?.signal) measured.rooms.push(new WeakRef(listener))
      listen(type, listener, options)
    }
  })
  const page = await context.newPage()
  const tools = await context.newCDPSession(page)
  await page.goto(`/c/${id}/${channels.Mola}`)

  const stay = async () => {
    await page.getByRole('button', { name: 'Sese katıl' }).click()
    const end = page.getByRole('button', { name: 'Bağlantıyı kes' }).first()
    await end.waitFor()
    await page.waitForTimeout(STAY_MS)
    await end.click()
  }
  const count = async () => {
    for (let collection = 0; collection < COLLECTIONS; collection++) {
      await page.waitForTimeout(COLLECTION_INTERVAL_MS)
      await tools.send('HeapProfiler.collectGarbage')
    }
    return page.evaluate(() => {
      const measured = window as unknown as MeasuredPage
      const [rooms, audioContexts] = [measured.rooms, measured.audioContexts].map(
        (all) => all.filter((one) => one.deref()).length,
      )
      return { opened: measured.rooms.length, rooms: rooms!, audioContexts: audioContexts! }
    })
  }

  // The first stay also creates what the page keeps for its sounds.
  await stay()
  const before = await count()
  for (let turn = 0; turn < STAYS; turn++) await stay()
  const after = await count()
  if (after.opened - before.opened < STAYS) throw new Error('The rooms were not seen')
  console.log(
    `${STAYS} stays in a voice room leave ${after.rooms - before.rooms} rooms and ${after.audioContexts - before.audioContexts} audio contexts behind.`,
  )
} finally {
  await browser.close()
  await platform.close()
}
