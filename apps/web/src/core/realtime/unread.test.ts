/*
 * Checks when a channel counts as unread and how several channels add up, with ids compared as
 * numbers in text form.
 */
import { expect, test } from 'vitest'
import { hasUnread, sumChannelUnread } from './unread'

const read = (lastReadMessageId: string | null, mentionCount = 0) => ({
  channelId: '1',
  lastReadMessageId,
  mentionCount,
})

// Plain text order would put "9" after "10" and miss the first case.
test.each([
  ['a longer number is newer', '10', read('9'), true],
  ['what was read is read', '10', read('10'), false],
  ['nothing read yet', '10', null, true],
  ['an empty channel', null, null, false],
])('%s', (_, last, state, unread) => {
  expect(hasUnread(last, state)).toBe(unread)
})

test('a muted channel only counts its mentions, a hidden one counts nothing', () => {
  const channel = { id: '1', visible: true, muted: true, lastMessageId: '10' }
  // Message 10 is newer than 5, so only muting keeps this channel from being unread.
  expect(sumChannelUnread([channel], { 1: read('5', 3) })).toEqual({ unread: false, mentions: 3 })
  expect(sumChannelUnread([{ ...channel, muted: false, visible: false }], { 1: read('5', 3) })).toEqual({
    unread: false,
    mentions: 0,
  })
})
