import { expect, test, vi } from 'vitest'
import { ApiError } from './api'
import { readIfLost } from './readIfLost'

const lost = new ApiError(0, 'NETWORK', '')

test.each([
  ['after the record has been read', async () => 'the record'],
  ['also when it cannot be read', () => Promise.reject(lost)],
  ['also when nothing answers any more', () => new Promise(() => {})],
])('a lost answer is reported %s', async (_, answer) => {
  vi.useFakeTimers()
  const read = vi.fn(answer)
  const told = expect(readIfLost(Promise.reject(lost), read)).rejects.toBe(lost)
  await vi.advanceTimersByTimeAsync(10_000)
  await told
  expect(read).toHaveBeenCalledOnce()
  vi.useRealTimers()
})

test('a refusal is reported without another request', async () => {
  const read = vi.fn()
  const refusal = new ApiError(403, 'FORBIDDEN', '')
  await expect(readIfLost(Promise.reject(refusal), read)).rejects.toBe(refusal)
  expect(read).not.toHaveBeenCalled()
})
