import { writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import config from '../playwright.config'
import { hears, sitDown } from './mediaClient'
import { changeSettings, expect, test } from './platform'

const RATE = 16_000

/** Somebody who says "a, a, a" without end; the browser's own beep passes for noise. */
function recordedVoice(): string {
  const samples = Int16Array.from({ length: RATE }, (_, i) => {
    const isPause = (i / RATE) % 0.5 > 0.3
    const harmonics = [1, 2, 3, 4, 5, 6, 7].map(
      (n) => Math.sin((2 * Math.PI * 140 * n * i) / RATE) / (1 + (n - 4) ** 2),
    )
    return isPause ? 0 : 9000 * harmonics.reduce((sum, value) => sum + value)
  })
  const header = Buffer.alloc(44)
  header.write('RIFF')
  header.writeUInt32LE(36 + samples.byteLength, 4)
  header.write('WAVEfmt ', 8)
  header.writeUInt32LE(16, 16)
  header.writeUInt16LE(1, 20)
  header.writeUInt16LE(1, 22)
  header.writeUInt32LE(RATE, 24)
  header.writeUInt32LE(RATE * 2, 28)
  header.writeUInt16LE(2, 32)
  header.writeUInt16LE(16, 34)
  header.write('data', 36)
  header.writeUInt32LE(samples.byteLength, 40)
  const file = join(tmpdir(), 'kelva-voice.wav')
  writeFileSync(file, Buffer.concat([header, Buffer.from(samples.buffer)]))
  return file
}

const { launchOptions } = config.use ?? {}
const voice = `--use-file-for-fake-audio-capture=${recordedVoice()}`
test.use({ launchOptions: { ...launchOptions, args: [...(launchOptions?.args ?? []), voice] } })

test('others hear a microphone exactly while its owner means it', async ({ browser, platform, controls, visit }) => {
  // Every silence has to last a while before it counts.
  test.slow()
  const { communities } = await controls.world()
  const { id, channels } = Object.values(communities).find(({ channels }) => channels.Mola)!
  const listener = await sitDown(browser, platform.url, 'ece', channels.Mola!)
  const speaker = await visit('deniz', `/c/${id}/${channels.Mola}`)
  await speaker.evaluate(() => localStorage.setItem('kelva.voice.prejoin', 'granted'))
  await speaker.getByRole('button', { name: 'Sese katıl' }).click()
  const isHeard = (expected: boolean) => expect.poll(() => hears(listener)).toBe(expected)
  await isHeard(true)

  const mute = speaker.getByRole('button', { name: 'Mikrofonu kapat' }).first()
  await mute.click()
  await isHeard(false)
  await mute.click()
  await isHeard(true)

  await changeSettings(platform.url, 'deniz', {
    voice: { mode: 'push-to-talk' },
    keybinds: [{ action: 'pushToTalk', keys: ['F8'], global: false }],
  })
  await isHeard(false)
  await speaker.keyboard.down('F8')
  await isHeard(true)
  await speaker.keyboard.up('F8')
  await isHeard(false)
  await listener.close()
})
