/*
 * Tests when the home page asks the server again, by sending gateway events through the real
 * dispatcher and counting requests. Requests are answered by hand and time is moved by hand, so a
 * test decides whether an event falls before, during or after a read. The store is filled before
 * the page opens, since friendships and last messages decide which events matter.
 */
import type { Relationship } from '@kelva/contract/records'
import { act, renderHook } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { handleDispatch } from '../../core/gateway/gateway'
import { conversationOf, partialEvent } from '../../core/realtime/fixtures'
import { useGatewayStore } from '../../core/realtime/store'
import { api } from '../../core/server/api'
import { queryClient } from '../../core/server/queryClient'
import { ServerData } from '../../core/server/ServerData'
import { useHomeData } from './api'
import { useHomeLiveRefresh } from './liveRefresh'

beforeEach(() => {
  vi.useFakeTimers()
  // The client outlives a single test, and data left in it could spare the next page its first
  // request.
  queryClient.clear()
})
afterEach(() => void vi.useRealTimers())

function useHome() {
  useHomeLiveRefresh()
  return useHomeData()
}

/** Shows the page's data; every request waits until the test answers it. */
function openHome() {
  const reads: { answer: (data: object) => void; signal?: AbortSignal }[] = []
  vi.spyOn(api, 'get').mockImplementation(
    // biome-ignore lint/suspicious/noExplicitAny: the answers may be any record
    (_, options) => new Promise<any>((answer) => reads.push({ answer, signal: options?.signal })),
  )
  return { reads, leave: renderHook(useHome, { wrapper: ServerData }).unmount }
}
const hear = (event: string, data?: unknown) => act(async () => handleDispatch(...partialEvent(event, data)))
/**
 * The asynchronous variant also lets promises settle between timers, which the query's follow-up
 * steps need.
 */
const pass = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms))

test('news is read after a slow answer has come, and does not interrupt it; strangers are no news', async () => {
  useGatewayStore.setState({ relationships: { 7: { type: 'FRIEND' } as Relationship } })
  const { reads } = openHome()
  await hear('MESSAGE_ACK', { channelId: '1' })
  // The burst ends after 1500 ms, while the first request is still open. Its refresh must wait, so
  // there is still one read, and the second begins as soon as the first is answered.
  await pass(5000)
  expect(reads).toHaveLength(1)
  expect(reads[0]!.signal?.aborted).toBe(false)
  await act(async () => reads[0]!.answer({}))
  expect(reads).toHaveLength(2)
  await act(async () => reads[1]!.answer({}))

  const presence = { status: 'online', activities: [], customStatus: null }
  await hear('PRESENCE_UPDATE', { userId: '8', ...presence })
  // Longer than a burst can last, so a read caused by the stranger would have shown by now.
  await pass(5000)
  expect(reads).toHaveLength(2)
  await hear('PRESENCE_UPDATE', { userId: '7', ...presence })
  await pass(1500)
  expect(reads).toHaveLength(3)
})

test('people who come back soon see the page as it was, unless something has happened meanwhile', async () => {
  const first = openHome()
  await act(async () => first.reads[0]!.answer({}))
  first.leave()
  const second = openHome()
  expect(second.reads).toHaveLength(0)
  second.leave()
  // The page is closed at this point. The event only marks the data as old, and the request is
  // made by the next opening.
  await hear('MESSAGE_ACK', { channelId: '1' })
  expect(openHome().reads).toHaveLength(1)
})

test('a corrected last message is read again; older ones and new previews cost no request', async () => {
  useGatewayStore.setState({ privateChannels: { 5: conversationOf('5', [], { lastMessageId: '52' }) } })
  const { reads } = openHome()
  await act(async () => reads[0]!.answer({}))
  const editedAt = '2026-10-05T09:00:00.000Z'
  // Neither of these two counts: message 51 is not the conversation's last one, and the second
  // update brings no content.
  await hear('MESSAGE_UPDATE', { id: '51', channelId: '5', content: 'an older one', editedAt })
  await hear('MESSAGE_UPDATE', { id: '52', channelId: '5', embeds: [] })
  await pass(5000)
  expect(reads).toHaveLength(1)
  await hear('MESSAGE_UPDATE', { id: '52', channelId: '5', content: 'corrected', editedAt })
  await pass(1500)
  expect(reads).toHaveLength(2)
})
