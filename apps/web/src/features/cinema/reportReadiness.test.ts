import { expect, test, vi } from 'vitest'
import { ApiError } from '../../core/server/api'
import { cinemaApi } from './api'
import { reportReadiness } from './reportReadiness'

test('the last report reaches the server, whatever fails on the way, and no older one comes after it', async () => {
  vi.useFakeTimers()
  const answers = [new ApiError(0, 'NETWORK', ''), new ApiError(502, 'UNKNOWN', ''), null, new ApiError(403, 'NOT', '')]
  const heard: string[] = []
  vi.spyOn(cinemaApi, 'ready').mockImplementation(async (_, { readyState }) => {
    heard.push(readyState)
    const failure = answers.shift()
    if (failure) throw failure
  })
  reportReadiness('1', { readyState: 'loading' })
  reportReadiness('1', { readyState: 'ready' })
  await vi.advanceTimersByTimeAsync(10_000)
  expect(heard).toEqual(['loading', 'ready', 'ready'])
  reportReadiness('1', { readyState: 'waiting' })
  await vi.advanceTimersByTimeAsync(10_000)
  expect(heard.slice(3), 'a refusal is an answer').toEqual(['waiting'])
  vi.useRealTimers()
})
