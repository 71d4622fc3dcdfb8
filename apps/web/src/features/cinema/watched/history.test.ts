/*
 * Checks how seconds are rounded and split into hours and minutes.
 */
import { expect, test } from 'vitest'
import { formatWatchedDuration } from './history'

/**
 * Writes out the key and the numbers; without hours the part before the colon is empty.
 */
const t = ((key: string, { h, m }: { h?: number; m: number }) => `${key} ${[h, m].join(':')}`) as never

test.each([
  [10, 'watched.minutes :1'],
  [89, 'watched.minutes :1'],
  [90, 'watched.minutes :2'],
  [3590, 'watched.hoursMinutes 1:0'],
  [6120, 'watched.hoursMinutes 1:42'],
])('%i seconds read as %s', (seconds, text) => {
  expect(formatWatchedDuration(t, seconds)).toBe(text)
})
