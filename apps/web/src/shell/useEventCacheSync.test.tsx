import { expect, test } from 'vitest'
import { eventKeys } from '../core/events/eventCaches'
import { queryClient } from '../core/server/queryClient'
import { openApp } from './testApp'
import { useEventCacheSync } from './useEventCacheSync'

function Listener() {
  useEventCacheSync()
  return null
}

test('events that a page read before anybody listened are asked for anew', async () => {
  queryClient.setQueryData(eventKeys.one('1'), {})
  await openApp(<Listener />)
  expect(queryClient.getQueryState(eventKeys.one('1'))?.isInvalidated).toBe(true)
})
