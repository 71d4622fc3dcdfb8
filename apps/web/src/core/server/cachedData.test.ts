/*
 * Checks that cached data keeps a change made while a request is running, and that a read for the
 * newest state does not hang offline. The tests hold the server's answer back in a promise, change
 * the cache, and only then let the old answer in. That order matters: the answer knows nothing of
 * the change, so the change must be applied again.
 */
import { InfiniteQueryObserver, onlineManager, QueryClient } from '@tanstack/react-query'
import { expect, test } from 'vitest'
import { readNewest, updateCachedData } from './cachedData'

const queryKey = ['list']
/**
 * Returns the same list when 'new' is already there, so running the change twice neither adds it
 * twice nor writes again.
 */
const withNew = (list: string[]) => (list.includes('new') ? list : ['new', ...list])

test.each([
  ['a refetch', ['old']],
  ['the first load', undefined],
])('a change survives the answer of %s that was under way', async (_, held) => {
  const client = new QueryClient()
  if (held) client.setQueryData(queryKey, held)
  let answer = (_: string[]) => {}
  const queryFn = () => new Promise<string[]>((resolve) => (answer = resolve))
  const load = client.fetchQuery({ queryKey, queryFn, staleTime: 0 })
  // On the first load there is no data to change yet, so only the second run, after the answer,
  // adds 'new'.
  updateCachedData(client, { queryKey }, withNew)
  answer(['old'])
  await load
  expect(client.getQueryData(queryKey)).toEqual(['new', 'old'])
})

test('a change survives the next page of its list', async () => {
  const client = new QueryClient()
  client.setQueryData(queryKey, { pages: [['old']], pageParams: [0] })
  let answer = (_: string[]) => {}
  const list = new InfiniteQueryObserver(client, {
    queryKey,
    queryFn: () => new Promise<string[]>((resolve) => (answer = resolve)),
    initialPageParam: 0,
    getNextPageParam: () => 1,
  })
  const load = list.fetchNextPage()
  updateCachedData<{ pages: string[][] }>(client, { queryKey }, (data) => ({
    ...data,
    pages: data.pages.with(0, withNew(data.pages[0]!)),
  }))
  answer(['older'])
  await load
  expect(client.getQueryData(queryKey)).toMatchObject({ pages: [['new', 'old'], ['older']] })
})

test('a read for the newest state fails at once without a network, also while another read waits for one', async () => {
  const client = new QueryClient()
  const queryFn = () => Promise.reject(new Error('no network'))
  onlineManager.setOnline(false)
  const waiting = client.fetchQuery({ queryKey, queryFn })
  // readNewest cancels this paused read, whose rejection would otherwise go unhandled.
  waiting.catch(() => {})
  await expect(readNewest(client, { queryKey, queryFn })).rejects.toThrow('no network')
  onlineManager.setOnline(true)
})
