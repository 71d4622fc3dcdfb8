import { InfiniteQueryObserver, QueryObserver } from '@tanstack/react-query'
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { handleDispatch } from '../gateway/gateway'
import { ApiError } from './api'
import { queryClient } from './queryClient'
import { readFailedAgain } from './readFailedAgain'

beforeEach(() => {
  vi.useFakeTimers()
  const stop = readFailedAgain()
  return () => {
    stop()
    queryClient.clear()
  }
})
afterEach(() => void vi.useRealTimers())

/** A page that shows data which cannot be read; counts how often it is asked for. */
async function showPage(status: number) {
  const queryFn = vi.fn().mockRejectedValue(new ApiError(status, '', ''))
  const observer = new QueryObserver(queryClient, { queryKey: ['page', status], queryFn, retry: false })
  const leave = observer.subscribe(() => {})
  onTestFinished(leave)
  await vi.advanceTimersByTimeAsync(0)
  return { queryFn, leave }
}

test('with the next connection shown pages load that had failed in passing; refused ones and others do not', async () => {
  const [cut, refused, left] = await Promise.all([showPage(0), showPage(403), showPage(503)])
  left.leave()
  handleDispatch('RESUMED', {})
  await vi.advanceTimersByTimeAsync(1000)
  expect([cut, refused, left].map(({ queryFn }) => queryFn.mock.calls.length)).toEqual([2, 1, 1])
})

test('without a loss of the connection a page is tried again a few times, ever more rarely', async () => {
  const { queryFn } = await showPage(503)
  await vi.advanceTimersByTimeAsync(8000)
  expect(queryFn).toHaveBeenCalledTimes(2)
  await vi.advanceTimersByTimeAsync(600_000)
  expect(queryFn).toHaveBeenCalledTimes(6)
})

test('of a long list only the page that had failed is read again', async () => {
  const queryFn = vi.fn(async ({ pageParam }: { pageParam: number }) => pageParam)
  const list = new InfiniteQueryObserver(queryClient, {
    queryKey: ['list'],
    queryFn,
    initialPageParam: 1,
    getNextPageParam: (last: number) => last + 1,
    retry: false,
  })
  onTestFinished(list.subscribe(() => {}))
  await vi.advanceTimersByTimeAsync(0)
  await list.fetchNextPage()
  queryFn.mockRejectedValueOnce(new ApiError(503, '', ''))
  await list.fetchNextPage()
  handleDispatch('RESUMED', {})
  await vi.advanceTimersByTimeAsync(1000)
  expect(queryFn.mock.calls.map(([{ pageParam }]) => pageParam)).toEqual([1, 2, 3, 3])
  expect(list.getCurrentResult().data?.pages).toEqual([1, 2, 3])
})
