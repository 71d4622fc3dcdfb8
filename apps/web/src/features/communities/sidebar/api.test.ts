import { expect, test, vi } from 'vitest'
import { channelsOfCommunity } from '../../../core/realtime/channelIndex'
import { channelOf, communityOf, readyOf } from '../../../core/realtime/fixtures'
import { useGatewayStore } from '../../../core/realtime/store'
import { saveChannelOrder } from './api'

test('a refused order undoes only its own changes and nothing newer', async () => {
  let refuse = (_: Response) => {}
  vi.stubGlobal('fetch', () => new Promise<Response>((resolve) => (refuse = resolve)))
  const channels = ['1', '2', '3'].map((id, position) => channelOf('9', id, { position }))
  const { apply } = useGatewayStore.getState()
  apply('READY', readyOf({ communities: [communityOf('9', { channels })] }))
  const places = () =>
    channelsOfCommunity(useGatewayStore.getState().channels, '9').map(({ id, position }) => `${id}@${position}`)

  const saved = saveChannelOrder('9', [
    { id: '1', position: 2, parentId: null },
    { id: '2', position: 0, parentId: null },
    { id: '3', position: 1, parentId: null },
  ])
  expect(places()).toEqual(['1@2', '2@0', '3@1'])
  apply('CHANNEL_UPDATE', channelOf('9', '1', { position: 7, name: 'new name' }))
  apply('CHANNEL_DELETE', { id: '3', communityId: '9' })
  refuse(Response.json({ code: 'MISSING_PERMISSIONS' }, { status: 403 }))
  await expect(saved).rejects.toMatchObject({ code: 'MISSING_PERMISSIONS' })
  expect(places()).toEqual(['1@7', '2@1'])
  expect(useGatewayStore.getState().channels['1']?.name).toBe('new name')
})
