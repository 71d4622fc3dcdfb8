import { QueryClient } from '@tanstack/react-query'
import { expect, test, vi } from 'vitest'
import { HOME_REFETCH_DELAY_MS, type HomeRefetchTimers, scheduleHomeRefetch } from './home'

test('a burst of changes refetches a home page once, counted from the first', () => {
  vi.useFakeTimers()
  const cache = new QueryClient()
  const invalidate = vi.spyOn(cache, 'invalidateQueries')
  const timers: HomeRefetchTimers = new Map()
  scheduleHomeRefetch(cache, timers, '1')
  vi.advanceTimersByTime(HOME_REFETCH_DELAY_MS - 1)
  scheduleHomeRefetch(cache, timers, '1')
  vi.advanceTimersByTime(1)
  expect(invalidate.mock.calls).toEqual([[{ queryKey: ['community', '1', 'home'] }]])
  vi.advanceTimersByTime(HOME_REFETCH_DELAY_MS)
  expect([invalidate.mock.calls.length, timers.size]).toEqual([1, 0])
  vi.useRealTimers()
})
