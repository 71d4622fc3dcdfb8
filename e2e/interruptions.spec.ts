import { hears, sitDown } from './mediaClient'
import { expect, test } from './platform'

declare global {
  interface Window {
    /** How loud the others are in this page right now. */
    loudness(): Promise<number>
  }
}

const LISTEN_MS = 1_200

/** Lets the test hear what reaches the page, however the application plays it. */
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
  window.loudness = async () => {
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

test('whatever breaks between two people in a room, they hear each other again or see that they do not', async ({
  browser,
  platform,
  visit,
  controls,
}) => {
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
    const both = async () => (await hears(ece)) && (await deniz.evaluate(() => window.loudness())) > 0.01
    await expect.poll(both, { timeout: 30_000 }).toBe(true)
  }
  await expectBothHear()

  const call = (path: string) => ({ user: 'deniz', path: `/voice/${path}`, times: 1 })
  await test.step('the media connection breaks, and its token is not renewed', async () => {
    await controls.refuse(call('token'), 500)
    await controls.breakMedia('deniz', 'forget')
    await expectBothHear()
  })
  await test.step('the gateway forgets the page while another room is joined, and the answer is lost', async () => {
    await controls.cut(call('join'), 'answer')
    await deniz.getByRole('link', { name: 'Eşli Kodlama' }).click()
    await controls.closeSockets({ user: 'deniz', forget: true })
    await expectBothHear()
  })
  await test.step('the media server ends the connection for good', async () => {
    await controls.breakMedia('deniz', 'remove')
    await expect(deniz.getByRole('button', { name: 'Sese katıl' })).toBeVisible()
    expect(await ece.evaluate(() => window.room.remoteParticipants.size)).toBe(0)
  })
  await ece.close()
})
