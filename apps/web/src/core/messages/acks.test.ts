import type { Channel, ReadState, User } from '@kelva/contract/records'
import { beforeEach, expect, type MockInstance, test, vi } from 'vitest'
import { useSessionStore } from '../account/session'
import { channelMapOf } from '../realtime/fixtures'
import { INITIAL_GATEWAY_STATE, useGatewayStore } from '../realtime/store'
import { ApiError, api } from '../server/api'
import { ackMessage, forgetAck, markChannelsRead, readableChannelIds } from './acks'
import { loadDraft, saveDraft } from './drafts'

const channel = (id: string, type: Channel['type'], lastMessageId: string | null = null) =>
  ({ id, type, communityId: '1', lastMessageId }) as Channel
const read = (channelId: string, lastReadMessageId: string, mentionCount = 0): ReadState => ({
  channelId,
  lastReadMessageId,
  mentionCount,
})

let post: MockInstance<typeof api.post>
const acked = () => post.mock.calls.map(([requestPath]) => requestPath)

beforeEach(() => {
  forgetAck('5')
  useGatewayStore.setState(INITIAL_GATEWAY_STATE)
  post = vi.spyOn(api, 'post').mockResolvedValue(undefined as never)
})

test.each([
  ['an older message than the one read', read('5', '100'), '99', false, 0],
  ['an older message while mentions are unread', read('5', '100', 1), '99', false, 1],
  ['an older message, forced', read('5', '100'), '99', true, 1],
  ['a newer message', read('5', '99'), '100', false, 1],
  ['a message in a channel never read', undefined, '1', false, 1],
  ['a message that has not been sent', undefined, 'local:1', true, 0],
])('acknowledging %s', async (_, readState, messageId, forced, requests) => {
  if (readState) useGatewayStore.setState({ readStates: { 5: readState } })
  await ackMessage('5', messageId, forced)
  expect(post).toHaveBeenCalledTimes(requests)
})

test('the same acknowledgement is sent once, unless it failed or was forgotten', async () => {
  await ackMessage('5', '10')
  await ackMessage('5', '10')
  forgetAck('5')
  post.mockRejectedValueOnce(new ApiError(500, 'UNKNOWN', ''))
  await ackMessage('5', '10')
  await ackMessage('5', '10')
  expect(post).toHaveBeenCalledTimes(3)
})

test('marking a community read covers what can be read and is unread', async () => {
  const channels = [
    channel('10', 'TEXT', '100'),
    channel('11', 'FORUM', '100'),
    channel('12', 'VOICE', '100'),
    channel('13', 'CATEGORY'),
    channel('14', 'ANNOUNCEMENT'),
  ]
  useGatewayStore.setState({
    channels: channelMapOf(channels),
    readStates: { 11: read('11', '100') },
  })
  const readable = readableChannelIds(useGatewayStore.getState(), '1')
  expect(readable).toEqual(['10', '11', '14'])
  await markChannelsRead(readable)
  expect(acked()).toEqual(['/channels/10/messages/100/ack'])
})

test('marking many channels read waits out rate limits and ends with the session', async () => {
  vi.useFakeTimers()
  const channels = Array.from({ length: 20 }, (_, index) => channel(String(100 + index), 'TEXT', '9'))
  useGatewayStore.setState({
    me: { id: '1' } as User,
    channels: channelMapOf(channels),
  })
  const ids = channels.map((each) => each.id)
  post.mockRejectedValueOnce(new ApiError(429, 'RATE_LIMITED', '', undefined, 2))
  const done = markChannelsRead(ids)
  await vi.advanceTimersByTimeAsync(2000)
  await done
  expect(new Set(acked()).size).toBe(20)
  expect(post).toHaveBeenCalledTimes(21)

  post.mockClear()
  post.mockImplementation(async () => useGatewayStore.setState({ me: { id: '2' } as User }) as never)
  await markChannelsRead(ids)
  expect(post.mock.calls.length).toBeLessThan(20)

  post.mockReset()
  post.mockRejectedValue(new ApiError(429, 'RATE_LIMITED', '', undefined, 2))
  void markChannelsRead(ids)
  await vi.advanceTimersByTimeAsync(0)
  const sent = post.mock.calls.length
  useGatewayStore.setState({ me: { id: '3' } as User })
  await vi.advanceTimersByTimeAsync(60_000)
  expect(post.mock.calls.length).toBe(sent)
  vi.useRealTimers()
})

const signIn = (id: string | null) =>
  useSessionStore.setState({ me: id ? ({ id } as User) : null, status: id ? 'authenticated' : 'anonymous' })

test('a draft is kept unless it is blank, and an unreadable one counts as empty', () => {
  signIn('1')
  const draft = { text: '@Ada hi', map: { '@Ada': '<@1>' } }
  saveDraft('5', draft)
  expect(loadDraft('5')).toEqual(draft)
  saveDraft('5', { text: ' \n', map: {} })
  expect(localStorage.getItem('kelva.draft.5')).toBeNull()
  for (const stored of ['null', '"text"', '{"text":5,"map":null}', '{']) {
    localStorage.setItem('kelva.draft.5', stored)
    expect(loadDraft('5')).toEqual({ text: '', map: {} })
  }
})

test('a draft is only for the person who wrote it, whatever others write there', () => {
  const draft = (text: string) => ({ text, map: {} })
  signIn('1')
  saveDraft('5', draft('sürpriz'))
  // A late save after the sign-out belongs to nobody.
  signIn(null)
  saveDraft('6', draft('geç kaldı'))
  signIn('2')
  expect([loadDraft('5').text, loadDraft('6').text]).toEqual(['', ''])
  saveDraft('5', draft('merhaba'))
  signIn('1')
  expect(loadDraft('5').text).toBe('sürpriz')
  saveDraft('5', draft(''))
  signIn('2')
  expect(loadDraft('5').text).toBe('merhaba')
  saveDraft('5', draft(''))
  expect(loadDraft('5').text).toBe('')
})
