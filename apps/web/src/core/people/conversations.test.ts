import type { DmChannel, PrivateCall, User } from '@kelva/contract/records'
import { beforeEach, expect, test, vi } from 'vitest'
import * as featureServices from '../frame/featureServices'
import { INITIAL_GATEWAY_STATE, useGatewayStore } from '../realtime/store'
import { ApiError, api } from '../server/api'
import { acceptCall } from './calls'
import {
  closeDm,
  createDmChannel,
  dmDisplayName,
  groupDmCandidates,
  groupDmSystemEvent,
  inviteUserToCommunity,
  openDm,
  sortDmsByActivity,
} from './conversations'

const user = (id: string, displayName = `User ${id}`) => ({ id, displayName }) as User
const dm = (id: string, ...recipients: User[]) =>
  ({ id, type: recipients.length > 1 ? 'GROUP_DM' : 'DM', recipients, lastMessageId: null }) as unknown as DmChannel

beforeEach(() => useGatewayStore.setState(INITIAL_GATEWAY_STATE))

test('an open conversation is found without a request, a new one is stored', async () => {
  const post = vi.spyOn(api, 'post').mockImplementation(async () => dm('50', user('2')) as never)
  await openDm('2')
  expect((await openDm('2')).id).toBe('50')
  expect(post.mock.calls).toEqual([['/users/@me/channels', { recipientId: '2' }]])
})

test('a conversation that is written to while it closes stays in the list', async () => {
  const { apply } = useGatewayStore.getState()
  apply('CHANNEL_CREATE', dm('50', user('2')))
  vi.spyOn(api, 'delete').mockImplementation(async () => {
    apply('CHANNEL_DELETE', { id: '50', communityId: null })
    apply('CHANNEL_CREATE', { ...dm('50', user('2')), lastMessageId: '900' })
    return undefined as never
  })
  await closeDm('50')
  expect(useGatewayStore.getState().privateChannels['50']?.lastMessageId).toBe('900')
})

test('a group that the user has left stays left, although the answer was lost', async () => {
  useGatewayStore.getState().apply('CHANNEL_CREATE', dm('50', user('2'), user('3')))
  vi.spyOn(api, 'delete').mockRejectedValue(new ApiError(404, 'UNKNOWN_CHANNEL', ''))
  await closeDm('50')
  expect(useGatewayStore.getState().privateChannels).toEqual({})

  useGatewayStore.getState().apply('CHANNEL_CREATE', dm('50', user('2'), user('3')))
  vi.spyOn(api, 'delete').mockImplementation(async () => {
    useGatewayStore.getState().apply('CHANNEL_DELETE', { id: '50', communityId: null })
    throw new ApiError(0, 'NETWORK', '')
  })
  await closeDm('50')
})

test('only a group has a name, and only when it says something', async () => {
  const post = vi.spyOn(api, 'post').mockImplementation(async () => dm('50', user('2'), user('3')) as never)
  await createDmChannel(['2'], 'Name')
  await createDmChannel(['2', '3'], '  ')
  await createDmChannel(['2', '3'], ' Film ')
  expect(post.mock.calls.map(([, body]) => JSON.parse(JSON.stringify(body)))).toEqual([
    { recipientId: '2' },
    { recipientIds: ['2', '3'] },
    { recipientIds: ['2', '3'], name: 'Film' },
  ])
})

test('an invitation goes to the person as a link that works outside this page', async () => {
  useGatewayStore.setState({ privateChannels: { 50: dm('50', user('2')) } })
  const post = vi.spyOn(api, 'post').mockImplementation(async () => ({ code: 'abc' }) as never)
  await inviteUserToCommunity('2', '7')
  expect(post.mock.calls).toEqual([
    ['/channels/7/invites', {}],
    ['/channels/50/messages', { content: `${window.location.origin}/invite/abc`, nonce: expect.any(String) }],
  ])
})

test('conversations are ordered by their last message, or by their own age', () => {
  const channels = [
    { id: '9', lastMessageId: null },
    { id: '10', lastMessageId: null },
    { id: '5', lastMessageId: '100' },
  ]
  expect(sortDmsByActivity(channels).map((channel) => channel.id)).toEqual(['5', '10', '9'])
})

test('names come from the freshest records', () => {
  const group = dm('1', user('2', 'Old'), user('3', 'Can'))
  expect(dmDisplayName(group, { 2: user('2', 'Ada') }, '?')).toBe('Ada, Can')
  expect(dmDisplayName({ ...group, name: ' Film ' }, {}, '?')).toBe('Film')
  expect(dmDisplayName({ type: 'GROUP_DM', recipients: [] }, {}, '?')).toBe('?')
})

test('a join message tells of a group change only outside communities', () => {
  const message = { type: 'SYSTEM_JOIN', communityId: null, meta: { kind: 'leave', actorId: '2', targetId: 3 } }
  expect(groupDmSystemEvent(message)).toEqual({ kind: 'leave', actorId: '2', name: null })
  expect(groupDmSystemEvent({ ...message, communityId: '5' })).toBeNull()
  expect(groupDmSystemEvent({ ...message, meta: { kind: 'other', actorId: '2' } })).toBeNull()
})

test('a full group has no seats, however many it holds', () => {
  const members = Array.from({ length: 11 }, (_, index) => user(String(index)))
  expect(groupDmCandidates([user('3'), user('77')], { recipients: members })).toEqual({
    candidates: [user('77')],
    seats: 0,
  })
})

test('a call that is over is not joined, nor one after which the user has chosen something else', async () => {
  const joinVoice = vi.fn(async () => {})
  let isWanted = true
  const beginWish = () => () => isWanted
  vi.spyOn(featureServices, 'loadFeatureService').mockResolvedValue({ beginWish, joinVoice } as never)
  const post = vi.spyOn(api, 'post').mockRejectedValueOnce(new ApiError(404, 'UNKNOWN_CALL', ''))
  expect(await acceptCall('5')).toBe(false)
  expect(joinVoice).not.toHaveBeenCalled()
  post.mockRejectedValueOnce(new ApiError(0, 'NETWORK', ''))
  expect(await acceptCall('5')).toBe(true)
  expect(joinVoice.mock.calls).toEqual([['5']])
  isWanted = false
  post.mockResolvedValue(undefined)
  useGatewayStore.setState({
    privateChannels: { 5: dm('5', user('2')) },
    calls: { 5: { channelId: '5', startedBy: '2' } as PrivateCall },
  })
  await acceptCall('5')
  expect([joinVoice.mock.calls.length, post.mock.lastCall]).toEqual([1, ['/channels/5/call/decline']])
})
