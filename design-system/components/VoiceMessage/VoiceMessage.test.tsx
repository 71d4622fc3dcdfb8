/*
 * Checks the voice message player through its slider, buttons and alert, and the resampling of its
 * bars as a plain function. Nothing is really played: the tests fire media events by hand and
 * override the properties of the audio element that the component reads. They cover seeking, an
 * endless length, recovery after a failed jump and the cycle of speeds.
 */
import { fireEvent, render, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { UiLocaleProvider } from '../../locale'
import { VoiceMessage } from './VoiceMessage'
import { resampleLevels } from './waveform'

test('seeks by keyboard within the message and tells the time', () => {
  render(<VoiceMessage src="/a.ogg" duration={42} />)
  const player = screen.getByRole('group')
  const wave = screen.getByRole('slider')
  expect(player.textContent).toContain('0:42')
  // One step is five seconds. The position changes at once, without waiting for the audio to
  // report a time.
  fireEvent.keyDown(wave, { key: 'ArrowRight' })
  expect(wave.getAttribute('aria-valuetext')).toBe('0:05 / 0:42')
  fireEvent.keyDown(wave, { key: 'End' })
  // Already at the end, a further step must stay at 42 and not reach 47.
  fireEvent.keyDown(wave, { key: 'ArrowUp' })
  expect(wave.getAttribute('aria-valuenow')).toBe('42')
  fireEvent.keyDown(wave, { key: 'Home' })
  // Back at zero and not playing, the label shows the total again instead of 0:00.
  expect(player.textContent).toContain('0:42')
})

test('an endless length, as browsers report for recordings, counts as unknown', () => {
  render(<VoiceMessage src="/a.ogg" />)
  const audio = document.querySelector('audio')!
  // `duration` is a read-only getter on the prototype, so an own property has to shadow it.
  Object.defineProperty(audio, 'duration', { value: Number.POSITIVE_INFINITY })
  fireEvent.loadedMetadata(audio)
  expect(screen.getByRole('slider').getAttribute('aria-valuemax')).toBe('0')
})

test('a sound that breaks off is reported, but after a jump it is first tried from its beginning', () => {
  render(<VoiceMessage src="/a.ogg" duration={42} />)
  const audio = document.querySelector('audio')!
  const [load, play] = [vi.spyOn(audio, 'load'), vi.spyOn(audio, 'play').mockResolvedValue()]
  // The component reads `paused` to learn whether sound is wanted. Were it true, the first error
  // would not restart playback and the second would not be reported.
  Object.defineProperty(audio, 'paused', { value: false })
  fireEvent.keyDown(screen.getByRole('slider'), { key: 'ArrowRight' })
  fireEvent.error(audio)
  expect([load.mock.calls.length, play.mock.calls.length, screen.queryByRole('alert')]).toEqual([1, 1, null])
  expect(screen.getByRole('slider').getAttribute('aria-valuenow')).toBe('0')
  // The first error used up the mark left by the jump, so this one counts as a real failure: no
  // second load, but an alert.
  fireEvent.error(audio)
  expect(load).toHaveBeenCalledOnce()
  expect(screen.getByRole('alert').textContent).toBe('Oynatılamadı')
})

test('the speed goes round and is written as the language writes numbers', () => {
  render(
    <UiLocaleProvider locale="tr">
      <VoiceMessage src="/a.ogg" duration={1} />
    </UiLocaleProvider>,
  )
  const speed = () => screen.getByRole('button', { name: /Oynatma hızı/ })
  // The text is read before each click, so the first entry is the initial speed and the fourth
  // shows the return to it.
  const seen = [1, 2, 3, 4].map(() => {
    const { textContent } = speed()
    fireEvent.click(speed())
    return textContent
  })
  expect(seen).toEqual(['1×', '1,5×', '2×', '1×'])
})

// Shrinking takes means, growing repeats levels, and an empty list stays empty instead of giving
// bars of NaN.
test.each([
  [[0, 1, 0, 1], 2, [0.5, 0.5]],
  [[0, 1], 4, [0, 0, 1, 1]],
  [[], 3, []],
])('%j as %i bars', (levels, count, expected) => {
  expect(resampleLevels(levels, count)).toEqual(expected)
})
