/** Measures whether writing stays instant while messages arrive in other channels. */
import { chromium, type Page } from '@playwright/test'
import { createSandbox, SAMPLE_PASSWORD, TestClient } from '../../../../sandbox/src/index'
import { DIST, findChromium } from '../../../../scripts/prepare.mjs'
import { serverMessage } from '../../src/core/messages/fixtures'

const KEYS = 120
const KEY_INTERVAL_MS = 60
const MESSAGES_PER_S = 20

const platform = await createSandbox({ port: 0, staticDir: DIST, testControls: true })
const controls = new TestClient(platform.url)
const browser = await chromium.launch({ executablePath: findChromium() ?? undefined })

type MeasuredPage = Window & { keyTimes: number[] }

/** Records for every key press how long it takes until the next frame is finished. */
function watchKeys(page: Page): Promise<void> {
  return page.evaluate(() => {
    const measured = window as unknown as MeasuredPage
    measured.keyTimes = []
    window.addEventListener(
      'keydown',
      ({ timeStamp }) => {
        requestAnimationFrame(() => {
          // The first task after the frame's callbacks runs when the frame is finished.
          const { port1, port2 } = new MessageChannel()
          port1.onmessage = () => measured.keyTimes.push(performance.now() - timeStamp)
          port2.postMessage(null)
        })
      },
      true,
    )
  })
}

/** Writes into the message box; returns the median time in ms until a key is on the screen. */
async function keyTime(page: Page): Promise<number> {
  await page.getByRole('textbox', { name: /mesaj gönder/ }).fill('')
  for (let key = 0; key < KEYS; key++) {
    await page.keyboard.type(key % 8 === 7 ? ' ' : 'a')
    await page.waitForTimeout(KEY_INTERVAL_MS)
  }
  const times = await page.evaluate(() => (window as unknown as MeasuredPage).keyTimes.splice(0))
  return times.sort((a, b) => a - b)[Math.floor(times.length / 2)]!
}

try {
  const { communities, users } = await controls.world()
  const community = communities['Kuzey Işığı']!
  const context = await browser.newContext({ baseURL: platform.url, locale: 'tr-TR' })
  await context.request.post('/api/v1/auth/login', { data: { login: 'deniz', password: SAMPLE_PASSWORD } })

  const page = await context.newPage()
  await page.goto(`/c/${community.id}/${community.channels.genel}`)
  await page.getByText('Saat kaçta başlasak?').waitFor()
  await watchKeys(page)
  await keyTime(page) // warms up
  const quiet = await keyTime(page)

  let sent = 0
  const elsewhere = () =>
    serverMessage(0, {
      id: String(BigInt(Date.now()) << 22n),
      channelId: community.channels.oyun!,
      communityId: community.id,
      author: { id: users.ece!, username: 'ece', displayName: 'Ece Yıldız', avatarUrl: null, avatarArt: null },
      content: `mesaj ${sent++}`,
      createdAt: new Date().toISOString(),
    })
  const arrivals = setInterval(() => void controls.event('MESSAGE_CREATE', elsewhere(), 'deniz'), 1000 / MESSAGES_PER_S)
  const busy = await keyTime(page)
  clearInterval(arrivals)

  const ratio = (busy / quiet).toFixed(1)
  console.log(
    `A key press is on the screen after ${busy.toFixed(1)} ms while ${MESSAGES_PER_S} messages a second arrive elsewhere, ${ratio} times as long as without any.`,
  )
} finally {
  await browser.close()
  await platform.close()
}
