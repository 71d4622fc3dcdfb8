import type { GatewayEvent } from '@kelva/contract/gatewayEvents'
import { permissionMask } from '@kelva/contract/permissions'
import type { Thread } from '@kelva/contract/records'
import { beforeEach, expect, test, vi } from 'vitest'
import { useSessionStore } from '../../../core/account/session'
import { endRolePreview, startRolePreview } from '../../../core/communities/rolePreview'
import { handleDispatch } from '../../../core/gateway/gateway'
import { serverMessage } from '../../../core/messages/fixtures'
import {
  channelOf,
  communityOf,
  conversationOf,
  memberOf,
  readyOf,
  roleOf,
  userOf,
} from '../../../core/realtime/fixtures'
import { ApiError } from '../../../core/server/api'
import { useThreadStore } from '../threads/threadStore'
import { installThreadSync } from '../threads/threadSync'
import * as requests from './api'
import { useMessageStore } from './messageStore'
import { setThreadParentLookup } from './messageSync'

vi.mock('./api')

const store = () => useMessageStore.getState()
const show = async (channelId: string) => {
  vi.mocked(requests.fetchMessages).mockResolvedValueOnce([serverMessage(1, { channelId })])
  await store().loadLatest(channelId)
}

const reader = roleOf('31', { permissions: permissionMask('VIEW_CHANNEL', 'READ_MESSAGE_HISTORY').toString() })
const club = communityOf('30', {
  member: memberOf('30', userOf('1'), { roleIds: ['31'] }),
  roles: [roleOf('30', { isEveryone: true }), reader],
  channels: [channelOf('30', '301')],
})
const group = conversationOf('400', [userOf('2')], { type: 'GROUP_DM' })

installThreadSync()

beforeEach(() => {
  store().reset()
  const communities = ['10', '20'].map((id) =>
    communityOf(id, { roles: [roleOf(id, { isEveryone: true })], channels: [channelOf(id, `${id}1`)] }),
  )
  communities[0]!.ownerId = '1'
  useSessionStore.getState().setSession({ accessToken: 'x', user: userOf('1') })
  const user = userOf('1', { birthDateMissing: true })
  handleDispatch('READY', readyOf({ user, communities: [...communities, club], privateChannels: [group] }))
})

test.each([
  ['a moderator sees where a message was', '101', true],
  ['also in a thread of the channel', '999', true],
  ['others see nothing', '201', false],
  ['nor does anybody in a direct conversation', '5', false],
])('%s', async (_, channelId, tombstone) => {
  setThreadParentLookup((id) => (id === '999' ? '101' : undefined))
  await show(channelId)
  handleDispatch('MESSAGE_DELETE', { id: '10001', channelId, deletedBy: '3' })
  expect(store().channels[channelId]!.items.map((item) => item.deleted?.by)).toEqual(tombstone ? ['3'] : [])
})

test('unsent messages wait for their writer, and for nobody else', async () => {
  await show('101')
  vi.mocked(requests.createMessage).mockRejectedValueOnce(new ApiError(403, 'TIMED_OUT', ''))
  const body = { content: 'bekle', nonce: 'n' }
  await store()
    .send({ channelId: '101', communityId: '10', author: null, body })
    .catch(() => {})
  useSessionStore.getState().clear(true)
  expect(store().channels).toEqual({})
  expect(store().outbox['101']).toMatchObject([{ content: 'bekle', local: 'failed' }])
  useSessionStore.getState().setSession({ accessToken: 'x', user: userOf('1') })
  expect(store().outbox['101']).toHaveLength(1)
  useSessionStore.getState().setSession({ accessToken: 'x', user: userOf('2') })
  expect(store().outbox).toEqual({})
})

test.each<[way: string, channelId: string, closes: GatewayEvent, opens: GatewayEvent]>([
  [
    'a right is taken and given back',
    '301',
    ['COMMUNITY_ROLE_UPDATE', { communityId: '30', role: roleOf('31') }],
    ['COMMUNITY_ROLE_UPDATE', { communityId: '30', role: reader }],
  ],
  [
    'a channel is private for a moment',
    '301',
    ['CHANNEL_DELETE', { id: '301', communityId: '30' }],
    ['CHANNEL_CREATE', channelOf('30', '301')],
  ],
  [
    'a community is left, or a member kicked, and they come back',
    '301',
    ['COMMUNITY_DELETE', { id: '30', reason: 'kicked' }],
    ['COMMUNITY_CREATE', club],
  ],
  [
    'a group is left and joined again',
    '400',
    ['CHANNEL_DELETE', { id: '400', communityId: null }],
    ['CHANNEL_CREATE', group],
  ],
  [
    'a date of birth is added',
    '301',
    ['CHANNEL_UPDATE', channelOf('30', '301', { nsfw: true })],
    ['USER_UPDATE', userOf('1', { birthDateMissing: false })],
  ],
])('what was written meanwhile is not missing when %s', async (_, channelId, closes, opens) => {
  useThreadStore.getState().upsert([{ id: '901', type: 'THREAD_PUBLIC', parentId: channelId } as Thread])
  vi.mocked(requests.fetchPins).mockResolvedValueOnce([])
  vi.mocked(requests.createMessage).mockRejectedValueOnce(new ApiError(403, 'FORBIDDEN', ''))
  const places = ['101', channelId, '901']
  for (const id of places) await show(id)
  await store().loadPins(channelId)
  await store()
    .send({ channelId, communityId: null, author: null, body: { content: 'bekle', nonce: 'n' } })
    .catch(() => {})
  const held = () => [store().channels, store().pins, useThreadStore.getState().byId].map((ids) => Object.keys(ids))

  // What others would see changes nothing.
  startRolePreview('30', ['30'])
  handleDispatch('MESSAGE_CREATE', serverMessage(2, { channelId }))
  expect(held()).toEqual([places, [channelId], ['901']])

  handleDispatch(...closes)
  expect(held()).toEqual([['101'], [], []])
  expect(store().outbox[channelId]).toMatchObject([{ content: 'bekle' }])

  // A page that is still open asks at once, and gets nothing.
  endRolePreview()
  await show(channelId)
  handleDispatch(...opens)
  expect(held()).toEqual([['101'], [], []])
})
