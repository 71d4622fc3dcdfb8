/*
 * Checks on plain data how messages become rows, and how unread, arrived and blocked ones are
 * counted. The fixtures are numbered, their ids rise with the number, and they are by OTHER unless
 * a case names another author.
 */
import type { ServerMessage } from '@kelva/contract/records'
import { expect, test } from 'vitest'
import { ME, OTHER, serverMessage } from '../../../core/messages/fixtures'
import { toMessageItem } from '../../../core/messages/window'
import { blockedRuns, buildMessageRows, countArrivals, countUnread, firstUnreadId } from './messageRows'

/**
 * Days are compared in local time, so the midnight case needs a run in a zone three hours ahead of
 * UTC. There 23:59 and 00:01 are two minutes apart but on different days.
 */
const at = (time: string) => ({ createdAt: `2026-05-01T${time}+03:00` })
const item = (number: number, fields: Partial<ServerMessage> = {}) => toMessageItem(serverMessage(number, fields))
const reference = { id: '1', author: OTHER, content: 'ilk', deleted: false }
const webhook = { webhookId: '9', authorName: 'Bülten' }

// The limit is exclusive: 12:06:59 is 419 seconds on and joins, 12:07:00 is 420 and does not. A
// reply begins a group but does not end one, since only the later message's reference is looked
// at.
test.each<[string, Partial<ServerMessage>, Partial<ServerMessage>, boolean]>([
  ['closer than seven minutes', at('12:00:00'), at('12:06:59'), true],
  ['seven minutes later', at('12:00:00'), at('12:07:00'), false],
  ['over midnight', at('23:59:00'), { createdAt: '2026-05-02T00:01:00+03:00' }, false],
  ['a reply', {}, { reference }, false],
  ['after a reply', { reference }, {}, true],
  ['somebody else', {}, { author: ME }, false],
  ['a webhook under one name', webhook, webhook, true],
  ['a webhook under another name', webhook, { ...webhook, authorName: 'Nöbet' }, false],
  ['after a deleted message', { deleted: { by: null, at: '' } }, {}, false],
  ['after an event', { type: 'SYSTEM_JOIN' }, {}, false],
])('a message joins the one before it: %s', (_, first, second, joined) => {
  const rows = buildMessageRows(
    [item(1, { ...at('12:00:00'), ...first }), item(2, { ...at('12:00:00'), ...second })],
    null,
  )
  expect(rows.map(({ cont }) => cont)).toEqual([false, joined])
})

test('only rows that look different are new ones', () => {
  const messages = [1, 2, 3, 4].map((number) => item(number))
  const before = buildMessageRows(messages, null)
  const changed = messages.with(1, { ...messages[1]!, pinned: true })
  const after = buildMessageRows(changed, messages[3]!.id)
  // Index 1 is a new message object, for which no row is remembered. Index 2 has a new predecessor
  // but looks the same, so it keeps its row. Index 3 becomes the first unread one.
  expect(after.map((row, index) => row === before[index])).toEqual([true, false, true, false])
  expect(after[3]).toMatchObject({ unread: true, cont: false })
})

test('unread messages are those of others behind the marker', () => {
  const messages = [item(1), item(2, { author: ME }), item(3), item(4, { author: ME }), item(5)]
  const first = firstUnreadId(messages, messages[0]!.id, ME.id)
  expect(first).toBe(messages[2]!.id)
  // Counted from the end: 5 and 3 are by others, 4 is not, and the loop stops at 3.
  expect(countUnread(messages, first, ME.id)).toBe(2)
  expect(firstUnreadId(messages, null, ME.id)).toBeNull()
  expect(firstUnreadId(messages, '0', ME.id)).toBe(messages[0]!.id)
})

test('what arrives counts, pages of history and own messages do not', () => {
  const live = (number: number, fields?: Partial<ServerMessage>) => ({ ...item(number, fields), live: true })
  const messages = [item(1), live(2), item(3), live(4, { author: ME }), live(5)]
  expect(countArrivals(messages, item(1).id, ME.id)).toBe(2)
  // The last one that was seen may have been deleted since.
  expect(countArrivals(messages, item(4).id, ME.id)).toBe(1)
})

test('messages of blocked people fold into runs, and an opened run stays open when it grows', () => {
  const isBlocked = (id: string) => id === OTHER.id
  const next = { createdAt: '2026-05-03T10:00:00.000Z' }
  const messages = [
    item(1),
    item(2),
    item(3, { author: ME }),
    item(4),
    item(5, next),
    item(6, { type: 'SYSTEM_JOIN', ...next }),
  ]
  const rows = buildMessageRows(messages, null)
  const lengths = (shown: string[]) => {
    const runs = blockedRuns(rows, isBlocked, new Set(shown))
    return messages.map(({ key }) => runs.get(key)?.length ?? 0)
  }
  // 1 and 2 fold together, 4 stays alone because 5 begins a new day, and 6 is a system message. An
  // opened run gives 0 as well: below, the key of 2 opens 1 too.
  expect(lengths([])).toEqual([2, 2, 0, 1, 1, 0])
  expect(lengths([messages[1]!.key])).toEqual([0, 0, 0, 1, 1, 0])
})
