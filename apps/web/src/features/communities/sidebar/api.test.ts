/*
 * Checks what remains of a channel order that is shown before the server has answered. Each test
 * starts with three channels of one community under parent 8, holds the request open with a
 * stubbed `fetch`, dispatches gateway events meanwhile, and then lets the request fail.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { handleDispatch } from '../../../core/gateway/gateway'
import { channelsOfCommunity } from '../../../core/realtime/channelIndex'
import { channelOf, communityOf, readyOf } from '../../../core/realtime/fixtures'
import { useGatewayStore } from '../../../core/realtime/store'
import { saveChannelOrder } from './api'

const places = () =>
  channelsOfCommunity(useGatewayStore.getState().channels, '9').map(({ id, position }) => `${id}@${position}`)

beforeEach(() => {
  const channels = ['1', '2', '3'].map((id, position) => channelOf('9', id, { position, parentId: '8' }))
  handleDispatch('READY', readyOf({ communities: [communityOf('9', { channels })] }))
})

test('a refused order undoes only its own changes and nothing newer', async () => {
  // Replaced by the promise's own `resolve` when the request is made, so the test chooses the
  // moment of the answer.
  let refuse = (_: Response) => {}
  vi.stubGlobal('fetch', () => new Promise<Response>((resolve) => (refuse = resolve)))
  const saved = saveChannelOrder('9', [
    { id: '1', position: 2, parentId: null },
    { id: '2', position: 0, parentId: null },
    { id: '3', position: 1, parentId: null },
  ])
  expect(places()).toEqual(['1@2', '2@0', '3@1'])
  expect(useGatewayStore.getState().channels['1']?.parentId).toBeNull()
  handleDispatch('CHANNEL_UPDATE', channelOf('9', '1', { position: 7, name: 'new name' }))
  handleDispatch('CHANNEL_DELETE', { id: '3', communityId: '9' })
  refuse(Response.json({ code: 'MISSING_PERMISSIONS' }, { status: 403 }))
  await expect(saved).rejects.toMatchObject({ code: 'MISSING_PERMISSIONS' })
  // Channel 1 keeps the 7 of the newer event, 2 goes back from 0 to its earlier 1, and the deleted
  // 3 does not return.
  expect(places()).toEqual(['1@7', '2@1'])
  expect(useGatewayStore.getState().channels['1']?.name).toBe('new name')
})

test('an order that others see already is saved, although its answer was lost', async () => {
  let lose = (_: Error) => {}
  vi.stubGlobal('fetch', () => new Promise<Response>((_, reject) => (lose = reject)))
  const saved = saveChannelOrder('9', [
    { id: '1', position: 1, parentId: null },
    { id: '2', position: 0, parentId: null },
  ])
  // These events bring the very places that were asked for, which confirms the write before its
  // request fails.
  handleDispatch('CHANNEL_UPDATE', channelOf('9', '1', { position: 1 }))
  handleDispatch('CHANNEL_UPDATE', channelOf('9', '2', { position: 0 }))
  lose(new TypeError('Failed to fetch'))
  await saved
  expect(places()).toEqual(['1@1', '2@0', '3@2'])
})
