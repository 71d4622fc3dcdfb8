import { QueryClient } from '@tanstack/react-query'
import { afterEach, expect, test, vi } from 'vitest'
import { gatherRefetches } from './gatherRefetches'

afterEach(() => void vi.useRealTimers())

test('a hundred changes of a list in ten seconds make few refetches, the last of them after the last change', () => {
  vi.useFakeTimers()
  const cache = new QueryClient()
  const invalidate = vi.spyOn(cache, 'invalidateQueries')
  const lists = gatherRefetches(cache)
  lists.refetch(['other'])
  for (let change = 0; change < 100; change++) {
    lists.refetch(['members'])
    if (change === 0) expect(invalidate).toHaveBeenCalledTimes(2)
    vi.advanceTimersByTime(100)
  }
  invalidate.mockClear()
  lists.refetch(['members'])
  vi.advanceTimersByTime(10_000)
  expect(invalidate.mock.calls).toEqual([[{ queryKey: ['members'] }]])

  lists.refetch(['members'])
  lists.refetch(['members'])
  lists.stop()
  vi.advanceTimersByTime(10_000)
  expect(invalidate).toHaveBeenCalledTimes(2)
})
