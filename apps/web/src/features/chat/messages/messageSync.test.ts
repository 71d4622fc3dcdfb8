import { beforeEach, expect, test, vi } from 'vitest'
import { useSessionStore } from '../../../core/account/session'
import { handleDispatch } from '../../../core/gateway/gateway'
import { serverMessage } from '../../../core/messages/fixtures'
import { channelOf, communityOf, readyOf, roleOf, userOf } from '../../../core/realtime/fixtures'
import { ApiError } from '../../../core/server/api'
import * as requests from './api'
import { useMessageStore } from './messageStore'
import { installMessageSync, setThreadParentLookup } from './messageSync'

vi.mock('./api')

const store = () => useMessageStore.getState()
const show = async (channelId: string) => {
  vi.mocked(requests.fetchMessages).mockResolvedValueOnce([serverMessage(1, { channelId })])
  await store().loadLatest(channelId)
}

installMessageSync()

beforeEach(() => {
  const communities = ['10', '20'].map((id) =>
    communityOf(id, { roles: [roleOf(id, { isEveryone: true })], channels: [channelOf(id, `${id}1`)] }),
  )
  communities[0]!.ownerId = '1'
  useSessionStore.getState().setSession({ accessToken: 'x', user: userOf('1') })
  handleDispatch('READY', readyOf({ user: userOf('1'), communities }))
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
  vi.mocked(requests.createMessage).mockRejectedValueOnce(new ApiError(0, 'NETWORK', ''))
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
