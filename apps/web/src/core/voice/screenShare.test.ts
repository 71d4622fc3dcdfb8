/*
 * Checks how stored choices of a screen share are merged and repaired, and which sizes, bitrates
 * and frame rates follow from a resolution and a wished rate.
 */
import { expect, test, vi } from 'vitest'
import { clampShareFps, sharePreset } from './screenShare'

test('choices of a screen share are read from the older storage, and invalid ones are repaired', async () => {
  localStorage.setItem('kelva.desktop.share', '{"hint":"detail","audio":"no","fps":24,"resolution":"720p"}')
  localStorage.setItem('kelva.voice.share', '{"resolution":"4k"}')
  // The store reads storage while its module is evaluated, so the copy imported above has to be
  // dropped once storage is filled.
  vi.resetModules()
  const { SharePrefsStore } = await import('./screenShare')
  // The newer record wins field by field before the check: "4k" replaces "720p", is invalid and
  // becomes 1080p. "no" is not false, so audio stays on.
  expect(SharePrefsStore.getState()).toMatchObject({ hint: 'detail', audio: true, resolution: '1080p', fps: 30 })
  SharePrefsStore.getState().set({ fps: 60 })
  expect(JSON.parse(localStorage.getItem('kelva.voice.share')!)).toEqual({
    hint: 'detail',
    audio: true,
    resolution: '1080p',
    fps: 60,
  })
})

test.each([
  ['1080p', 30, [1920, 1080, 5_000_000, 30], [1280, 720, 2_000_000, 30]],
  ['720p', 15, [1280, 720, 1_500_000, 15], [640, 360, 400_000, 15]],
  ['source', 60, [0, 0, 9_000_000, 60], [1280, 720, 2_000_000, 30]],
] as const)('%s at %i frames is sent in two sizes', (resolution, fps, sharp, low) => {
  const preset = sharePreset(resolution, fps)
  const { width, height, frameRate } = preset.resolution
  expect([width, height, preset.encoding.maxBitrate, frameRate]).toEqual(sharp)
  // Compares by position, so the order of the keys in lowLayer matters here.
  expect(Object.values(preset.lowLayer)).toEqual(low)
})

// A wish of 10 lies below every rate on offer and gets the lowest, 15.
test.each([
  ['1080p', 60, false, 30],
  ['720p', 60, false, 60],
  ['source', 45, true, 30],
  ['1080p', 10, false, 15],
] as const)('%s with a wish for %i frames (all on offer: %s) gets %i', (resolution, wanted, allowed, fps) => {
  expect(clampShareFps(resolution, wanted, allowed)).toBe(fps)
})
