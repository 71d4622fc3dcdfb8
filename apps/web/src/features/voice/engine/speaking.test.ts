import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { SpeakingDebouncer } from './speaking'

beforeEach(() => {
  vi.useFakeTimers()
})
afterEach(() => {
  vi.useRealTimers()
})

test('a flicker is never shown, a voice is, and the user’s own flag is not changed here', () => {
  const shown: string[][] = []
  const speaking = new SpeakingDebouncer((record) => shown.push(Object.keys(record)))
  speaking.setActiveSpeakers(['ece', 'mert', 'me'], 'me')
  vi.advanceTimersByTime(100)
  speaking.setActiveSpeakers(['ece'], 'me')
  speaking.set('me', true)
  vi.advanceTimersByTime(300)
  expect(shown).toEqual([['ece'], ['ece', 'me']])

  speaking.setActiveSpeakers([], 'me')
  vi.advanceTimersByTime(300)
  expect(shown.at(-1)).toEqual(['me'])
  speaking.remove('me')
  speaking.clear()
  expect(shown.slice(3)).toEqual([[]])
})
