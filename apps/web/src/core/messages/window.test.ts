/*
 * Runs the window steps on small hand-made windows and checks their results. Where a step has
 * nothing to change, `toBe` also demands the very same object back, since views compare by
 * identity. The builders feed one another: `message` makes a server record, `item` and `reply`
 * turn it into a held item, and `windowOf` wraps items into a loaded window. Tests share only
 * these builders, so their order does not matter.
 */
import type { MessageRecord, ServerMessage } from '@kelva/contract/records'
import { describe, expect, test } from 'vitest'
import { serverMessage } from './fixtures'
import {
  applyIncomingMessage,
  applyReactionUpdate,
  bulkDeleteMessageItems,
  deleteMessageItem,
  emptyMessageWindow,
  LOCAL_ID_PREFIX,
  type MessageWindow,
  makeNonce,
  mergeAuthorCache,
  mergeMessageItems,
  orderMessageItems,
  patchThreadSummary,
  toMessageItem,
} from './window'

const author = (id: string) => ({ id, username: `u${id}`, displayName: `U${id}`, avatarUrl: null, avatarArt: null })

/**
 * `fields` comes last, so a test can override anything, even the author.
 */
const message = (id: string, fields: Partial<ServerMessage> = {}) =>
  serverMessage(0, { id, channelId: '1', author: author('7'), content: `text ${id}`, ...fields })

/**
 * `local` puts the item in the unconfirmed tail, and `draft.nonce` is what an arriving message is
 * matched by. The nonce is also the key, which the confirmed message inherits.
 */
const pending = (nonce: string): MessageRecord => ({
  ...toMessageItem(message(LOCAL_ID_PREFIX + nonce), nonce),
  local: 'pending',
  live: true,
  draft: { content: 'hi', nonce },
})

/**
 * Generation 1 counts as loaded; at 0 a new message would be refused. Items must be passed in
 * window order, confirmed ones ascending and pending ones last, because lookups use a binary
 * search.
 */
const windowOf = (items: MessageRecord[], fields: Partial<MessageWindow> = {}): MessageWindow => ({
  ...emptyMessageWindow('1'),
  status: 'ready',
  generation: 1,
  items,
  ...fields,
})

const ids = (items: MessageRecord[]) => items.map((item) => item.id)
const item = (id: string, fields?: Partial<ServerMessage>) => toMessageItem(message(id, fields))
const reply = (id: string, to: string) =>
  item(id, { reference: { id: to, author: null, content: 'quote', deleted: false } })

test('a nonce is all digits and keeps the zeros of its random part', () => {
  // 13 digits of milliseconds and 9 random ones make 22. About one random part in ten is below
  // 100,000,000 and needs padding, so 50 runs hardly ever miss a lost zero.
  for (let run = 0; run < 50; run++) expect(makeNonce()).toMatch(/^\d{22}$/)
})

test('confirmed messages order by number, and those being sent stay last', () => {
  // Compared as plain text, '9' would come after '10' and '11'.
  expect(ids(orderMessageItems([item('10'), pending('5'), item('9'), item('11')]))).toEqual([
    '9',
    '10',
    '11',
    'local:5',
  ])
})

describe('messages that arrive', () => {
  test('are added only to a window that shows the present', () => {
    const present = windowOf([item('10')])
    const added = applyIncomingMessage(present, message('11', { mentionedUserIds: ['7'] }))
    expect(added.items.at(-1)).toMatchObject({ id: '11', key: '11', live: true })
    expect(added.items.at(-1)).not.toHaveProperty('mentionedUserIds')
    // Appending 11 here would hide the gap of newer messages not yet loaded.
    const elsewhere = { ...present, hasMoreAfter: true }
    expect(applyIncomingMessage(elsewhere, message('11'))).toBe(elsewhere)
    const unloaded = emptyMessageWindow('1')
    expect(applyIncomingMessage(unloaded, message('11'))).toBe(unloaded)
  })

  test('still reach a window whose last reload failed', () => {
    const failed = windowOf([item('10')], { status: 'error' })
    expect(ids(applyIncomingMessage(failed, message('11')).items)).toEqual(['10', '11'])
  })

  test('replace the copy that was being sent, whichever messages are shown', () => {
    // Neither `hasMoreAfter` nor the running load blocks message 12, because its nonce matches a
    // held copy.
    const window = windowOf([item('10'), pending('5'), pending('6')], { hasMoreAfter: true, status: 'loading' })
    const { items } = applyIncomingMessage(window, message('12', { nonce: '5' }))
    expect(ids(items)).toEqual(['10', '12', 'local:6'])
    expect(items[1]).toMatchObject({ key: '5', live: true })
    expect(items[1]).not.toHaveProperty('local')
    expect(items[1]).not.toHaveProperty('draft')
  })

  test('end the copy that was being sent also when a page has brought the message already', () => {
    // Message 12 is held without a nonce, as from a page; only the gateway's record links it to
    // the pending copy.
    const window = windowOf([item('10'), item('12'), pending('5'), pending('6')])
    expect(ids(applyIncomingMessage(window, message('12', { nonce: '5' })).items)).toEqual(['10', '12', 'local:6'])
  })

  test("keep the viewer's own reactions and votes, and change nothing when they say nothing new", () => {
    const poll = {
      question: '?',
      options: [],
      allowMultiselect: false,
      expiresAt: null,
      ended: false,
      totalVotes: 1,
      myVotes: [1],
    }
    const reactions = [{ emoji: '👍', count: 2, me: true, sample: ['7'] }]
    const window = windowOf([item('10', { poll, reactions })])
    // As broadcast to everybody: `me` and `myVotes` say nothing of this viewer, so the held values
    // must win.
    const broadcast = { poll: { ...poll, myVotes: [] }, reactions: [{ ...reactions[0]!, me: false }] }
    expect(applyIncomingMessage(window, message('10', broadcast))).toBe(window)
    const edited = applyIncomingMessage(window, message('10', { ...broadcast, content: 'new' }))
    expect(edited.items[0]).toMatchObject({ content: 'new', poll, reactions })
  })

  test('a page merges in order, with overlaps and repeats, before what is being sent', () => {
    const items = [item('8'), item('10'), pending('5')]
    // 8 is held already and 11 comes twice. The new ones, 11, 7 and 9, are not ascending, which
    // forces the full sort.
    const merged = mergeMessageItems(items, [message('11'), message('7'), message('8'), message('11'), message('9')])
    expect(ids(merged)).toEqual(['7', '8', '9', '10', '11', 'local:5'])
    expect(merged[1]).toBe(items[0])
    expect(mergeMessageItems(items, [])).toBe(items)
  })
})

describe('deleting', () => {
  test('removes the message and empties the quotes of its replies, once', () => {
    const window = windowOf([item('10'), reply('11', '10'), item('12')])
    const after = deleteMessageItem(window, { id: '10', deletedBy: null }, false)
    expect(ids(after.items)).toEqual(['11', '12'])
    expect(after.items[0]!.reference).toMatchObject({ content: '', deleted: true })
    expect(after.items[1]).toBe(window.items[2])
    // Message 10 is gone and the quote is already marked, so the second pass touches nothing.
    expect(deleteMessageItem(after, { id: '10', deletedBy: null }, false)).toBe(after)
  })

  test('leaves tombstones that name the author when many go at once', () => {
    const { items } = bulkDeleteMessageItems(windowOf([item('10', { pinned: true }), item('11')]), ['10'], true)
    // A bulk deletion does not say who deleted, so `by` falls back to the author, 7.
    expect(items[0]).toMatchObject({ content: '', pinned: false, deleted: { by: '7' } })
    expect(items).toHaveLength(2)
  })
})

test('a reaction counts once, whether it is clicked or echoed, and others see the count fall', () => {
  const react = (window: MessageWindow, userId: string, add: boolean) =>
    applyReactionUpdate(window, { messageId: '10', emoji: '👍', userId }, add, '7')
  const own = react(windowOf([item('10')]), '7', true)
  expect(own.items[0]!.reactions).toEqual([{ emoji: '👍', count: 1, me: true, sample: ['7'] }])
  expect(react(own, '7', true)).toBe(own)
  const both = react(own, '8', true)
  expect(react(both, '7', false).items[0]!.reactions).toEqual([{ emoji: '👍', count: 1, me: false, sample: ['8'] }])
  // Taking away the last reaction removes the entry instead of leaving a count of 0.
  expect(react(own, '7', false).items[0]!.reactions).toEqual([])
})

test('a thread summary changes on its message only, and only when it says something new', () => {
  const thread = { id: '50', name: 'a', archived: false, messageCount: 1, lastMessageAt: null }
  const window = windowOf([item('10', { thread }), item('11')])
  expect(patchThreadSummary(window, '50', { messageCount: 1 })).toBe(window)
  // A function receives the held summary, so 1 becomes 2 without the caller knowing the count.
  const grown = patchThreadSummary(window, '50', (summary) => ({ messageCount: summary.messageCount + 1 }))
  expect(grown.items[0]!.thread!.messageCount).toBe(2)
  expect(patchThreadSummary(window, '50', null).items[0]!.thread).toBeNull()
})

test('authors are remembered from messages and quotes, without a copy when nothing is new', () => {
  const cache = mergeAuthorCache({}, [
    message('10', { reference: { id: '9', author: author('8'), content: '', deleted: false } }),
  ])
  // 7 wrote the message and 8 the quoted one.
  expect(Object.keys(cache)).toEqual(['7', '8'])
  expect(mergeAuthorCache(cache, [message('11')])).toBe(cache)
  expect(mergeAuthorCache(cache, [message('11', { author: { ...author('7'), displayName: 'New' } })])).not.toBe(cache)
})
