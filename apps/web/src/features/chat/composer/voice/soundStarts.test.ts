import { readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { markSoundStarts } from './soundStarts'

test('each piece of a recording by Firefox becomes one to play from, and nothing else changes', () => {
  const before = new Uint8Array(readFileSync('e2e/firefoxVoice.webm'))
  const after = before.slice()
  markSoundStarts(after)
  const changed = [...after.keys()].filter((at) => after[at] !== before[at])
  expect(changed.length).toBeGreaterThan(30)
  // A piece begins with its kind, its length in four bytes, its track in one and its time in two.
  expect(changed.every((at) => before[at - 8] === 0xa3 && before[at] === 0 && after[at] === 0x80)).toBe(true)
})
