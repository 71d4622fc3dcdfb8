/*
 * Tests the addresses below a channel, the filter of the channel browser and the switch that hides
 * channels. The tests of the switch replace `fetch` and settle its promises by hand, which lets
 * them choose the order of answers, gateway events and list loads. They then compare the cached
 * list of hidden channels with what the server would hold.
 */
import { QueryClient } from '@tanstack/react-query'
import { expect, test, vi } from 'vitest'
import { communityKeys } from '../../../core/communities/communities'
import { parseMessagePath, parseThreadPath } from '../../../core/communities/threadPath'
import { handleDispatch } from '../../../core/gateway/gateway'
import { channelOf } from '../../../core/realtime/fixtures'
import { setChannelHidden } from './api'
import { channelGroups } from './channelGroups'

test('an address names a thread, a message or neither', () => {
  expect(parseThreadPath('threads/12')).toEqual({ threadId: '12', messageId: null })
  expect(parseThreadPath('threads/12/34/')).toEqual({ threadId: '12', messageId: '34' })
  expect([parseThreadPath('threads/ab'), parseThreadPath('12'), parseMessagePath('threads/12')]).toEqual([
    null,
    null,
    null,
  ])
  // An id has at most 20 digits, so 21 are refused.
  expect([parseMessagePath('34'), parseMessagePath('1'.repeat(21))]).toEqual(['34', null])
})

test('channels are found by name and topic, with Turkish capitals', () => {
  const loose = [
    channelOf('9', '1', { name: 'ışık', topic: null }),
    channelOf('9', '2', { name: 'genel', topic: 'İyi günler' }),
  ]
  // Has no channels, so its group is missing from each result below, even for the empty text.
  const category = channelOf('9', '3', { type: 'CATEGORY', name: 'Boş' })
  const found = (text: string) =>
    channelGroups({ loose, categories: [{ category, channels: [] }] }, text).map(({ channels }) =>
      channels.map(({ id }) => id),
    )
  // The empty text matches both channels. `IŞIK` is trimmed and folds to `ışık`, and `İYİ` folds
  // to `iyi`, which is in a topic. `IYI` folds to `ıyı` with dotless letters and finds nothing, so
  // no group is left.
  expect([found(''), found(' IŞIK '), found('İYİ'), found('IYI')]).toEqual([[['1', '2']], [['1']], [['2']], []])
})

test('refused switches leave the list in the server’s state', async () => {
  const answers: ((response: Response) => void)[] = []
  // Collects one resolver per request in the order of the calls, so `answers[3]` belongs to the
  // fourth switch.
  vi.stubGlobal('fetch', () => new Promise<Response>((resolve) => answers.push(resolve)))
  const cache = new QueryClient()
  const key = communityKeys.follows('9')
  cache.setQueryData(key, { hiddenChannelIds: ['5'] })
  const hidden = () => cache.getQueryData<{ hiddenChannelIds: string[] }>(key)?.hiddenChannelIds
  const switchTo = (channelId: string, isHidden: boolean) =>
    setChannelHidden(cache, '9', channelId, isHidden).catch(() => 'refused')
  const refusal = () => Response.json({ code: 'FORBIDDEN' }, { status: 403 })

  const all = [switchTo('1', true), switchTo('2', true), switchTo('1', false), switchTo('1', true)]
  // The list shows the last wish at once, before any answer. Channel 1 was added, removed and
  // added again, which puts it behind channel 2.
  expect(hidden()).toEqual(['5', '2', '1'])
  // The newest request is answered first, so the refusals of channel 1 arrive out of order.
  answers[3]?.(refusal())
  answers[1]?.(new Response(null, { status: 204 }))
  answers[0]?.(refusal())
  answers[2]?.(refusal())
  expect(await Promise.all(all)).toEqual(['refused', undefined, 'refused', 'refused'])
  // The three switches of channel 1 were refused, so it returns to being visible, as it was at the
  // start. Channel 2 was accepted and stays hidden.
  expect(hidden()).toEqual(['5', '2'])
})

test('a switch that the gateway has reported stays when its answer is lost', async () => {
  let lose = (_: Error) => {}
  vi.stubGlobal('fetch', () => new Promise<Response>((_, reject) => (lose = reject)))
  const cache = new QueryClient()
  cache.setQueryData(communityKeys.follows('9'), { hiddenChannelIds: [] })
  const hiding = setChannelHidden(cache, '9', '1', true)
  // The event must come before the loss: it proves that the server took the switch, so the failed
  // request neither rejects nor restores the old value.
  handleDispatch('CHANNEL_FOLLOW_UPDATE', { communityId: '9', channelId: '1', hidden: true })
  lose(new TypeError('Failed to fetch'))
  await hiding
  expect(cache.getQueryData(communityKeys.follows('9'))).toEqual({ hiddenChannelIds: ['1'] })
})

test('a switch is not undone by a list that was requested before it', async () => {
  vi.stubGlobal('fetch', async () => new Response(null, { status: 204 }))
  const cache = new QueryClient()
  const queryKey = communityKeys.follows('9')
  let answer = (_: object) => {}
  // The load is left pending, so its answer, which lacks channel 1, arrives after the switch has
  // succeeded.
  const load = cache.fetchQuery({ queryKey, queryFn: () => new Promise<object>((resolve) => (answer = resolve)) })
  await setChannelHidden(cache, '9', '1', true)
  answer({ hiddenChannelIds: ['5'] })
  await load
  // Both survive: channel 5 from the late list and channel 1 from the switch.
  expect(cache.getQueryData(queryKey)).toEqual({ hiddenChannelIds: ['5', '1'] })
})
