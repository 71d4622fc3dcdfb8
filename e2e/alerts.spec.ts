/** Notifications for people who are not looking at the conversation. */
import type { Page } from '@playwright/test'
import { expect, test, writerAs } from './platform'

/** The frame that begins a gateway session. */
const IDENTIFY = 2

interface Outlets {
  isInFront: boolean
  shown: { title: string; body: string; click: () => void }[]
  tones: number[]
}

declare global {
  var outlets: Outlets
}

/** Records notifications of the system and tones, and lets the test say which tab is in front. */
function recordOutlets(): void {
  const outlets: Outlets = { isInFront: false, shown: [], tones: [] }
  class RecordedNotification {
    static permission = 'granted'
    onclick?: () => void
    constructor(title: string, { body }: { body: string }) {
      outlets.shown.push({ title, body, click: () => this.onclick?.() })
    }
    close() {}
  }
  const { start } = OscillatorNode.prototype
  OscillatorNode.prototype.start = function (when) {
    outlets.tones.push(this.frequency.value)
    start.call(this, when)
  }
  document.hasFocus = () => outlets.isInFront
  Object.assign(globalThis, { outlets, Notification: RecordedNotification })
}

const told = (page: Page) =>
  page.evaluate(() => ({ shown: outlets.shown.map(({ title, body }) => `${title}: ${body}`), tones: outlets.tones }))

test('a mention is announced once, by one of two tabs, unless it is in view; the other tab takes over', async ({
  visit,
  controls,
}) => {
  const { communities, users } = await controls.world()
  const { id, channels } = communities['Kuzey Işığı']!
  const write = await writerAs(controls, 'ece')
  const behind = await visit('deniz')
  const context = behind.context()
  await context.addInitScript(recordOutlets)
  await behind.reload()
  await expect(behind).toHaveTitle(/^\(/)
  const inFront = await context.newPage()
  await inFront.goto(`/c/${id}/${channels.genel}`)
  await expect(inFront).toHaveTitle(/^\(/)
  await inFront.evaluate(() => {
    outlets.isInFront = true
    dispatchEvent(new Event('focus'))
  })

  await write(channels.genel!, `<@${users.deniz}> burada mısın?`)
  await expect(inFront.getByText('burada mısın?')).toBeVisible()
  await write(channels.oyun!, `<@${users.deniz}> oyuna gel`)
  const call = 'Ece Yıldız senden bahsetti · #oyun · Kuzey Işığı: @Deniz Aydın oyuna gel'
  await expect.poll(() => told(behind)).toEqual({ shown: [call], tones: [784, 1175] })
  expect(await told(inFront)).toEqual({ shown: [], tones: [] })

  await controls.clearLog()
  await behind.close()
  await expect.poll(async () => (await controls.log()).frames.some(({ op }) => op === IDENTIFY)).toBe(true)
  const message = await write(channels.oyun!, `<@${users.deniz}> oyuna gel`)
  await expect.poll(() => told(inFront)).toEqual({ shown: [call], tones: [784, 1175] })
  await inFront.evaluate(() => outlets.shown[0]?.click())
  await expect(inFront).toHaveURL(`/c/${id}/${channels.oyun}/${message.id}`)
})
