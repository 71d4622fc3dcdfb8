import { expect, test } from 'vitest'
import { channelIdFromPath } from './communityLinks'

test('the channel of a page', () => {
  const paths = ['/c/1/22', '/c/1/22/33', '/messages/44', '/c/1/channels', '/messages', '/u/55']
  expect(paths.map(channelIdFromPath)).toEqual(['22', '22', '44', null, null, null])
})
