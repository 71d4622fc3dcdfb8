/*
 * Runs the hook against a query cache and feeds it events through handleDispatch, without a
 * server. The first test reads the invalidation flags of cached lists, the second holds back the
 * answers of a query to control their order. Each test has a cache of its own.
 */
import { QueryClient, QueryClientProvider, useQuery } from '@tanstack/react-query'
import { renderHook, waitFor } from '@testing-library/react'
import { expect, test } from 'vitest'
import { handleDispatch } from '../../core/gateway/gateway'
import { partialEvent } from '../../core/realtime/fixtures'
import { settingsKeys } from './api'
import { useInvalidateOnDispatch } from './realtime'

const TYPES = ['WEBHOOKS_UPDATE'] as const

test('an event outdates the lists of its own community, those of single channels too, while they are shown', async () => {
  const cache = new QueryClient()
  // The hook is given only the first key. The second list has to be reached as well because its
  // key begins with the first, and the emojis must stay untouched.
  const keys = [settingsKeys.webhooks('5'), settingsKeys.channelWebhooks('5', '51'), settingsKeys.emojis('5')]
  for (const key of keys) cache.setQueryData(key, [])
  const old = () => keys.map((key) => cache.getQueryState(key)?.isInvalidated)
  const { unmount } = renderHook(() => useInvalidateOnDispatch('5', TYPES, settingsKeys.webhooks('5')), {
    wrapper: ({ children }) => <QueryClientProvider client={cache}>{children}</QueryClientProvider>,
  })
  // None of these three may match: another community, an event built from an empty record, and a
  // type that is not in TYPES.
  handleDispatch('WEBHOOKS_UPDATE', { communityId: '6' })
  handleDispatch(...partialEvent('WEBHOOKS_UPDATE', {}))
  handleDispatch('COMMUNITY_EMOJIS_UPDATE', { communityId: '5', emojis: [] })
  expect(old()).toEqual([false, false, false])
  handleDispatch('WEBHOOKS_UPDATE', { communityId: '5' })
  // The hook awaits the cancelling of requests before it invalidates, so the flags change only
  // after the dispatch has returned.
  await waitFor(() => expect(old()).toEqual([true, true, false]))

  // Writing data clears the invalidated flags, so the check after unmounting starts from false
  // again.
  for (const key of keys) cache.setQueryData(key, [])
  unmount()
  handleDispatch('WEBHOOKS_UPDATE', { communityId: '5' })
  expect(old()).toEqual([false, false, false])
})

test('an event outdates the first answer, too, while that is on its way', async () => {
  const cache = new QueryClient()
  // Each request leaves its resolver here, and the test decides when it is answered.
  const answers: ((webhooks: string[]) => void)[] = []
  const { result } = renderHook(
    () => {
      useInvalidateOnDispatch('5', TYPES, settingsKeys.webhooks('5'))
      const queryFn = () => new Promise<string[]>((resolve) => answers.push(resolve))
      return useQuery({ queryKey: settingsKeys.webhooks('5'), queryFn }).data
    },
    {
      wrapper: ({ children }) => <QueryClientProvider client={cache}>{children}</QueryClientProvider>,
    },
  )
  handleDispatch('WEBHOOKS_UPDATE', { communityId: '5' })
  // This answer was asked for before the event and comes after it. A second request shows that it
  // did not count as new.
  answers[0]!([])
  await waitFor(() => expect(answers).toHaveLength(2))
  answers[1]!(['new'])
  await waitFor(() => expect(result.current).toEqual(['new']))
})
