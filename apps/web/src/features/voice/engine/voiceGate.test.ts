import { expect, test } from 'vitest'
import { VoiceGate, type VoiceGateSettings } from './voiceGate'

const BLOCK = 128
const BLOCK_S = BLOCK / 48_000

/** A gate that receives steady sound, and the final volume of its output, in dBFS. */
function gateFor(settings: Partial<VoiceGateSettings>) {
  const gate = new VoiceGate()
  gate.configure(settings)
  let now = 0
  const hear = (db: number, seconds: number) => {
    const input = new Float32Array(BLOCK).fill(10 ** (db / 20))
    const output = new Float32Array(BLOCK)
    let open = false
    for (const end = now + seconds; now < end; now += BLOCK_S) {
      open = gate.process(input, output, now)?.open ?? open
    }
    return { open, passed: Math.round(20 * Math.log10(Math.max(1e-5, output[BLOCK - 1]!))) }
  }
  return { gate, hear }
}

const SHUT = { open: false, passed: -100 }

test('a manual gate opens at its threshold and stays open through a pause between words', () => {
  const { hear } = gateFor({ mode: 'manual', threshold: -55 })
  expect(hear(-60, 1)).toEqual(SHUT)
  expect(hear(-50, 0.2)).toEqual({ open: true, passed: -50 })
  expect(hear(-80, 0.25).open).toBe(true)
  expect(hear(-80, 0.3)).toEqual(SHUT)
})

test('the automatic gate distinguishes a voice from the noise of the room', () => {
  const { hear } = gateFor({ mode: 'auto' })
  // After silence it does not open for a very quiet noise.
  hear(-95, 2)
  expect(hear(-67, 0.5)).toEqual(SHUT)
  // A steady fan counts as noise after a while, and a louder voice is transmitted.
  hear(-50, 20)
  expect(hear(-50, 0.1)).toEqual(SHUT)
  expect(hear(-30, 0.1)).toEqual({ open: true, passed: -30 })
})

test('push-to-talk opens and closes at once, and muting closes every gate', () => {
  const { gate, hear } = gateFor({ mode: 'ptt' })
  expect(hear(-10, 0.5)).toEqual(SHUT)
  gate.configure({ ptt: true })
  expect(hear(-10, 0.06)).toEqual({ open: true, passed: -10 })
  gate.configure({ ptt: false })
  expect(hear(-10, 0.06)).toEqual(SHUT)
  gate.configure({ mode: 'open' })
  expect(hear(-10, 0.06)).toEqual({ open: true, passed: -10 })
  gate.configure({ muted: true })
  expect(hear(-10, 0.06)).toEqual(SHUT)
})

test('a microphone that delivers nothing counts as silence, reported no more often than the page can use', () => {
  const gate = new VoiceGate()
  gate.configure({ mode: 'open' })
  const output = new Float32Array(BLOCK).fill(1)
  const reports = Array.from({ length: 375 }, (_, i) => gate.process(undefined, output, 1 + i * BLOCK_S))
  expect(output.every((sample) => sample === 0)).toBe(true)
  expect(reports.filter(Boolean).length).toBeLessThanOrEqual(20)
  expect(reports[0]).toEqual({ db: -100, open: false })
})
