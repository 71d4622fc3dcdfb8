/*
 * Checks the invented chat history: that pages read backwards join into one talk, and that sent
 * messages are grouped under a name correctly. Both tests use fixed dates, so the results do not
 * depend on the day they run.
 */
import { MINUTE_MS } from '@kelva/contract/durations'
import { expect, test } from 'vitest'
import { LIST_INDEX_BASE } from '../../core/messages/window'
import { people, SAMPLE_ME } from '../sample/people'
import { firstFeed, type SampleChatItem, type SampleMessage, withOlderPage, withSent } from './sampleChat'

const messagesOf = (items: readonly SampleChatItem[]) =>
  items.filter((item): item is SampleMessage => item.kind === 'msg')

test('four older pages continue one talk, and the list begins earlier by every row that they bring', () => {
  // Half past one at night on 24 April, as months count from 0. The first page spans 60 × 3 = 180
  // minutes and so crosses midnight, which adds day rows between the messages.
  const now = new Date(2026, 3, 24, 1, 30)
  let feed = firstFeed(now)
  expect(messagesOf(feed.items).at(-1)!.at).toEqual(now)
  while (feed.hasOlder) feed = withOlderPage(feed)

  const messages = messagesOf(feed.items)
  // 60 messages and four pages of 50 make 260, numbered from 10,000 − 200 = 9800 without gap or
  // repeat.
  expect(messages.map(({ id }) => id)).toEqual(Array.from({ length: 260 }, (_, place) => `m${9800 + place}`))
  // Equal times are allowed because an older page ends at the very time of the oldest message
  // already shown.
  expect(messages.every(({ at }, place) => place === 0 || at >= messages[place - 1]!.at)).toBe(true)
  // Day rows count too: the start falls by every row put in front, so the end of the list stays at
  // the same index.
  expect(feed.firstIndex + feed.items.length).toBe(LIST_INDEX_BASE + firstFeed(now).items.length)
})

test('successive messages of one person share one name, unless one is a reply or comes late', () => {
  const start = new Date(2026, 3, 24, 21, 0)
  const after = (minutes: number) => new Date(start.getTime() + minutes * MINUTE_MS)
  const question: SampleMessage = {
    kind: 'msg',
    id: 'q',
    author: people.nuve,
    at: start,
    text: 'Kim geliyor?',
    cont: false,
    reactions: [],
  }
  let items = withSent([question], 'Ben', null, after(1))
  items = withSent(items, 'Birazdan', null, after(2))
  items = withSent(items, 'Hemen', question, after(3))
  // Seven minutes after the last one, which is just too late, as the gap must be below seven.
  items = withSent(items, 'Geldim', null, after(10))
  expect(messagesOf(items).map(({ author, cont, reply }) => [author, cont, reply?.targetId])).toEqual([
    [people.nuve, false, undefined],
    [SAMPLE_ME, false, undefined],
    [SAMPLE_ME, true, undefined],
    [SAMPLE_ME, false, 'q'],
    [SAMPLE_ME, false, undefined],
  ])
})
