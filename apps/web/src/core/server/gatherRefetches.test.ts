/*
 * Checks that many changes of a list lead to few refetches, and that a refetch does not cancel a
 * page being loaded. The first test counts invalidations on a fake clock; the second runs a real
 * infinite query with a short gathering time and records which pages are asked for.
 */
import { InfiniteQueryObserver, QueryClient } from '@tanstack/react-query'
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
    // One call for each of the two keys, since every key has a burst of its own.
    if (change === 0) expect(invalidate).toHaveBeenCalledTimes(2)
    vi.advanceTimersByTime(100)
  }
  invalidate.mockClear()
  // The last burst began at 10 seconds, so this change waits until 12 seconds and is fetched once.
  lists.refetch(['members'])
  vi.advanceTimersByTime(10_000)
  expect(invalidate.mock.calls).toEqual([[{ queryKey: ['members'] }]])

  lists.refetch(['members'])
  lists.refetch(['members'])
  lists.stop()
  vi.advanceTimersByTime(10_000)
  // One call from before and one made at once; stop drops the gathered second change.
  expect(invalidate).toHaveBeenCalledTimes(2)
})

test('the next page that somebody waits for arrives, and the list is fetched again afterwards', async () => {
  const cache = new QueryClient()
  let answerPage = (_page: string) => {}
  const asked: unknown[] = []
  const observer = new InfiniteQueryObserver(cache, {
    queryKey: ['members'],
    initialPageParam: 0,
    getNextPageParam: (_last, pages) => pages.length,
    queryFn: ({ pageParam }) => {
      asked.push(pageParam)
      // Only the second request, the next page, is held back, so that the refetch is asked for
      // while it runs.
      return asked.length === 2 ? new Promise<string>((resolve) => (answerPage = resolve)) : `page ${pageParam}`
    },
  })
  // Invalidating fetches only queries that are in use, so the list needs a subscriber.
  const stop = observer.subscribe(() => {})
  await vi.waitFor(() => expect(observer.getCurrentResult().data?.pages).toEqual(['page 0']))

  const lists = gatherRefetches(cache, 20)
  void observer.fetchNextPage()
  lists.refetch(['members'])
  answerPage('page 1')
  await vi.waitFor(() => expect(asked).toEqual([0, 1, 0, 1]))
  lists.stop()
  stop()
})
