import { hears, LISTEN_MS, sitDown } from './mediaClient'
import { expect, test } from './platform'

declare global {
  /** How loud the others are in this page right now. */
  var loudness: () => Promise<number>
}

/** Lets the test listen to what reaches the page, however the application plays it. */
function tapIncomingSound(listenMs: number) {
  const incoming: MediaStreamTrack[] = []
  const Connection = window.RTCPeerConnection
  window.RTCPeerConnection = class extends Connection {
    constructor(configuration?: RTCConfiguration) {
      super(configuration)
      this.addEventListener('track', ({ track }) => {
        if (track.kind === 'audio') incoming.push(track)
      })
    }
  }
  globalThis.loudness = async () => {
    const context = new AudioContext()
    const analyser = context.createAnalyser()
    for (const track of incoming) {
      if (track.readyState === 'live') context.createMediaStreamSource(new MediaStream([track])).connect(analyser)
    }
    const samples = new Float32Array(analyser.fftSize)
    let peak = 0
    for (const end = Date.now() + listenMs; Date.now() < end; ) {
      await new Promise((resolve) => setTimeout(resolve, 40))
      analyser.getFloatTimeDomainData(samples)
      peak = samples.reduce((most, sample) => Math.max(most, Math.abs(sample)), peak)
    }
    await context.close()
    return peak
  }
}

test('whatever breaks between two people in a room, they hear each other again or see that they cannot', async ({
  browser,
  platform,
  visit,
  controls,
}) => {
  // It takes a while until a lost connection is noticed.
  test.slow()
  const { communities } = await controls.world()
  const { id, channels } = communities['Kod Kahvesi']!
  const ece = await sitDown(browser, platform.url, 'ece', channels.Mola!)
  await ece.evaluate(() => window.room.localParticipant.setMicrophoneEnabled(true))
  const deniz = await visit('deniz')
  await deniz.addInitScript(tapIncomingSound, LISTEN_MS)
  await deniz.evaluate(() => localStorage.setItem('kelva.voice.prejoin', 'granted'))
  await deniz.goto(`/c/${id}/${channels.Mola}`)
  await deniz.getByRole('button', { name: 'Sese katıl' }).click()

  const expectBothHear = async () => {
    const both = () => Promise.all([hears(ece), deniz.evaluate(async () => (await loudness()) > 0.01)])
    await expect.poll(both, { timeout: 30_000 }).toEqual([true, true])
  }
  await expectBothHear()

  /** Each new connection to the media room has another identifier for the others there. */
  const entryOfDeniz = () => ece.evaluate(() => [...window.room.remoteParticipants.values()][0]?.sid)
  const expectReturnAfter = async (breaks: () => Promise<unknown>) => {
    const former = await entryOfDeniz()
    await breaks()
    await expect.poll(async () => [undefined, former].includes(await entryOfDeniz())).toBe(false)
    await expectBothHear()
  }
  const call = (path: string) => ({ user: 'deniz', path: `/voice/${path}`, times: 1 })

  await test.step('the media connection breaks, and its token is not renewed', async () => {
    await controls.refuse(call('token'), 500)
    await expectReturnAfter(() => controls.breakMedia('deniz', 'forget'))
  })
  await test.step('the gateway forgets the page while another room is joined, and the answer is lost', async () => {
    await controls.cut(call('join'), 'answer')
    await expectReturnAfter(async () => {
      await deniz.getByRole('link', { name: 'Eşli Kodlama' }).click()
      await controls.closeSockets({ user: 'deniz', forget: true })
    })
  })
  await test.step('a microphone that is closed while the connection is down is closed for the others, too', async () => {
    const mic = deniz.getByRole('button', { name: 'Mikrofonu kapat', exact: true }).first()
    await controls.breakMedia('deniz')
    await mic.click()
    await expect
      .poll(() => ece.evaluate(() => [...window.room.remoteParticipants.values()][0]?.isMicrophoneEnabled))
      .toBe(false)
  })
  await test.step('the media server ends the connection for good', async () => {
    await controls.breakMedia('deniz', 'remove')
    await expect(deniz.getByRole('button', { name: 'Sese katıl' })).toBeVisible()
    expect(await entryOfDeniz()).toBeUndefined()
  })
  await ece.close()
})

test('while the server cannot renew a session, nobody is signed out or leaves a room, and messages go out later', async ({
  visit,
  controls,
}) => {
  const { id, channels } = (await controls.world()).communities['Kod Kahvesi']!
  const page = await visit('deniz', '/favicon.svg')
  await page.evaluate(() => localStorage.setItem('kelva.voice.prejoin', 'granted'))
  await page.goto(`/c/${id}/${channels.Mola}`)
  await page.getByRole('button', { name: 'Sese katıl' }).click()
  const mic = page.getByRole('button', { name: 'Mikrofonu kapat', exact: true }).first()
  await expect(mic).toBeVisible()
  await page.getByRole('link', { name: /^genel/ }).click()

  const broken = await controls.refuse({ path: '/auth/refresh' }, 503)
  await controls.expire({ user: 'deniz' })
  const box = page.getByRole('textbox', { name: /mesaj gönder/ })
  await box.fill('hâlâ buradayım')
  await box.press('Enter')
  const sent = page.locator('.qv-msg').filter({ hasText: 'hâlâ buradayım' })
  await expect(sent).toHaveClass(/is-pending/)
  await controls.closeSockets({ user: 'deniz' })
  await expect.poll(async () => (await broken.counts()).hits).toBeGreaterThan(2)
  // A page that is opened meanwhile loads by itself as soon as it can.
  await page.getByRole('button', { name: 'Keşfet' }).click()
  const discovery = page.getByRole('main', { name: 'Keşfet' })
  await expect(discovery.getByRole('button', { name: 'Tekrar dene' })).toBeVisible()
  await broken.remove()
  await expect(discovery.getByRole('list', { name: 'Öne çıkanlar' })).toBeVisible()
  await page.goBack()
  await expect(sent).not.toHaveClass(/is-failed|is-pending/)
  await expect(mic).toBeVisible()
})
