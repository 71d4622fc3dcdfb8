import { expect, test } from 'vitest'
import { eventKeys } from '../core/events/eventCaches'
import { queryClient } from '../core/server/queryClient'
import { openApp } from './testApp'
import { useEventCacheSync } from './useEventCacheSync'

function Listener() {
  useEventCacheSync()
  return null
}

test('events that a page has read before the listeners were there are read again', async () => {
  queryClient.setQueryData(eventKeys.one('1'), {})
  await openApp(<Listener />)
  expect(queryClient.getQueryState(eventKeys.one('1'))?.isInvalidated).toBe(true)
})
