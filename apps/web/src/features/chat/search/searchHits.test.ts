/*
 * Checks where a hit leads and how a long text is cut around its match, with ranges that must
 * still fit the cut text.
 */
import { expect, test } from 'vitest'
import { clipSnippet, type HitChannels, searchHitPath } from './searchHits'

const place = { communityId: '9', parentId: '5' }
/**
 * Channel 1 has a parent too, yet its path leaves it out; only a thread is opened through its
 * parent.
 */
const channels: HitChannels = {
  '1': { ...place, type: 'TEXT', name: 'genel' },
  '2': { ...place, type: 'THREAD_PUBLIC', name: 'Plan' },
  '3': { type: 'GROUP_DM', communityId: null, parentId: null },
}

test.each([
  ['a channel in a category', '1', '9', '/c/9/1/77'],
  ['a thread', '2', '9', '/c/9/5/threads/2/77'],
  ['a thread whose message names no community', '2', null, '/c/9/5/threads/2/77'],
  ['a group conversation', '3', null, '/messages/3/77'],
])('a hit opens where it belongs: %s', (_, channelId, communityId, path) => {
  expect(searchHitPath({ messageId: '77', channelId, communityId }, channels)).toBe(path)
})

test('a long text is cut around its first match, and the marks are moved with it', () => {
  const text = `${'a'.repeat(1000)}turnuva${'b'.repeat(1000)}`
  const clipped = clipSnippet(text, [
    [1000, 1007],
    [1900, 1907],
  ])
  // The cut starts a quarter of 280 before the match, at 930, and ends at 1210, leaving 70 letters
  // before and 203 after.
  expect(clipped.text).toBe(`…${'a'.repeat(70)}turnuva${'b'.repeat(203)}…`)
  // The leading ellipsis shifts the range by one; the second match lies beyond the cut and is
  // dropped.
  expect(clipped.ranges).toEqual([[71, 78]])
  expect(clipSnippet('turnuva', [[0, 7]])).toEqual({ text: 'turnuva', ranges: [[0, 7]] })
  // The window never ends beyond the text.
  expect(clipSnippet(`${'a'.repeat(400)}son`, [[400, 403]]).text).toBe(`…${'a'.repeat(277)}son`)
})
