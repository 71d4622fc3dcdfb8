import { expect, test, vi } from 'vitest'
import { handleDispatch } from '../core/gateway/gateway'
import { conversationOf, partialEvent, readyOf, userOf } from '../core/realtime/fixtures'
import { useGatewayStore } from '../core/realtime/store'
import { api } from '../core/server/api'
import { watchUnknownConversations } from './unknownConversations'

test('the first messages of a stranger bring their conversation once, as unread', async () => {
  const get = vi.spyOn(api, 'get').mockResolvedValue(conversationOf('90', [userOf('2')], { lastMessageId: '900' }))
  const stop = watchUnknownConversations()
  handleDispatch('READY', readyOf())
  const message = { channelId: '90', communityId: null, author: userOf('2') }
  handleDispatch(...partialEvent('MESSAGE_CREATE', { ...message, id: '901' }))
  handleDispatch(...partialEvent('MESSAGE_CREATE', { ...message, id: '902' }))
  await vi.waitFor(() => expect(useGatewayStore.getState().privateChannels['90']?.lastMessageId).toBe('902'))
  handleDispatch(...partialEvent('MESSAGE_CREATE', { ...message, id: '903' }))
  expect(get).toHaveBeenCalledOnce()
  stop()
})
