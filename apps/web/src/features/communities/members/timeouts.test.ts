/*
 * Checks that repeating a time-out after a lost answer sends a second request only if the stored
 * value shows that the first one had no effect.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { ApiError, api } from '../../../core/server/api'
import { setTimeoutOf } from './api'

let stored: string | null = null
beforeEach(() => {
  stored = null
  vi.spyOn(api, 'get').mockImplementation(async () => ({ timeoutUntil: stored }))
})

test.each([
  ['was done, nobody is told twice', true, 1],
  ['never arrived, it is sent again', false, 2],
])('after a time-out whose answer got lost and that %s', async (_, isDone, requests) => {
  const patch = vi.spyOn(api, 'patch').mockClear().mockResolvedValue(null)
  // Only the first request fails; if it counts as done, its end time is stored before the error is
  // thrown.
  patch.mockImplementationOnce(async (_address, body) => {
    if (isDone) stored = (body as { timeoutUntil: string }).timeoutUntil
    throw new ApiError(0, 'NETWORK', '')
  })
  const user = isDone ? '7' : '8'
  await expect(setTimeoutOf('5', user, 3600, 'Reklam')).rejects.toThrow()
  await setTimeoutOf('5', user, 3600, 'Reklam')
  expect(patch).toHaveBeenCalledTimes(requests)
})
