/*
 * Checks the cached lists of the inbox in a real query client without a server, and the titles,
 * texts and addresses of places as plain functions. The cache is filled by hand under literal
 * keys, which must match those of `inboxKeys`, and then changed by removal or invalidation. The
 * items hold only the fields that the tested functions read, and casts cover the rest.
 */
import type { ServerMessage } from '@kelva/contract/records'
import { QueryClient } from '@tanstack/react-query'
import { expect, test } from 'vitest'
import type { InboxChannel, InboxChannelItem, InboxPageOf } from './api'
import { inboxRows, refreshListsWith, removeInboxChannel } from './inboxRows'
import { inboxChannelTitle, inboxPlaceText, messagePath } from './places'

/**
 * Answers with the key itself, so 'inbox.dm' in an expected text stands for the translated words.
 */
const t = ((key: string) => key) as never
const item = (id: string) => ({ channel: { id } }) as InboxChannelItem

test('a channel that was read stays away, although an older answer is still on its way', async () => {
  const queryClient = new QueryClient()
  const queryKey = ['inbox', 'unread']
  const pages = (...lists: string[][]) => ({
    pages: lists.map((ids) => ({ items: ids.map(item) })),
    pageParams: lists.map(() => undefined),
  })
  // '2' is on both pages: it must be listed once, and its removal has to reach both.
  queryClient.setQueryData(queryKey, pages(['1', '2'], ['2', '3']))
  const shown = () =>
    inboxRows('unread', queryClient.getQueryData<ReturnType<typeof pages>>(queryKey)).map(({ key }) => key)
  expect(shown()).toEqual(['1', '2', '3'])

  // Replaced once the query function runs, which lets the test deliver the answer after the
  // removal.
  let arrive: (page: InboxPageOf<InboxChannelItem>) => void = () => {}
  const late = queryClient
    .fetchInfiniteQuery({
      queryKey,
      queryFn: () => new Promise<InboxPageOf<InboxChannelItem>>((resolve) => (arrive = resolve)),
      initialPageParam: undefined as string | undefined,
      getNextPageParam: () => undefined,
    })
    .catch(() => {})
  // The list has data already, so the running request is cancelled. The answer delivered next
  // still holds '2' and must not reach the cache.
  await removeInboxChannel(queryClient, 'unread', '2')
  arrive({ items: [item('1'), item('2')] })
  await late
  expect(shown()).toEqual(['1', '3'])
})

test.each([
  ['message', '70'],
  ['person', '3'],
])('the lists that show a changed %s are read again, the others not', (_, id) => {
  const queryClient = new QueryClient()
  // Both cases name this one message, by its id or its author, so they expect the same lists.
  // `threads` holds only '71', without an author, and stays as it is.
  const message = { id: '70', author: { id: '3' } }
  const lists = {
    saved: { messageId: '70', message },
    mentions: { message },
    unread: { channel: { id: '1' }, messages: [{ id: '71' }, message] },
    threads: { channel: { id: '2' }, messages: [{ id: '71' }] },
  }
  // The entry is on the second page behind an empty one, so a search of the first page alone would
  // miss it.
  for (const [tab, entry] of Object.entries(lists)) {
    queryClient.setQueryData(['inbox', tab], { pages: [{ items: [] }, { items: [entry] }], pageParams: [] })
  }
  queryClient.setQueryData(['saved'], { pages: [{ items: [lists.saved] }], pageParams: [] })
  refreshListsWith(queryClient, [id])
  const old = queryClient.getQueryCache().findAll({ predicate: ({ state }) => state.isInvalidated })
  expect(old.map(({ queryKey }) => queryKey.join(' '))).toEqual([
    'inbox saved',
    'inbox mentions',
    'inbox unread',
    'saved',
  ])
})

const thread: InboxChannel = { id: '8', type: 'THREAD_PUBLIC', name: 'taktik', parentId: '5', parentName: 'oyun' }
// Every ordinary channel has a parent too: its category.
const channel: InboxChannel = { id: '5', type: 'TEXT', name: 'oyun', parentId: '2' }
/**
 * Without a name the title is made of the display names.
 */
const conversation = {
  id: '9',
  type: 'DM',
  recipients: [{ displayName: 'Ada' }, { displayName: 'Can' }],
} as InboxChannel

test.each<[InboxChannel, string | null, string, string, string]>([
  [thread, '1', '/c/1/5/threads/8', 'taktik', 'taktik · #oyun · Kuzey'],
  [channel, '1', '/c/1/5/70', '#oyun', '#oyun · Kuzey'],
  [conversation, null, '/messages/9', 'Ada, Can', 'inbox.dm'],
])('the place of a message: %o', (place, communityId, path, title, line) => {
  const community = communityId
    ? { id: communityId, name: 'Kuzey', iconUrl: null, iconArt: null, verified: false }
    : null
  const message = { id: '70', channelId: place.id, communityId } as ServerMessage
  const way = messagePath(message, place)
  expect([way.path, inboxChannelTitle(place, t), inboxPlaceText({ channel: place, community }, t)]).toEqual([
    path,
    title,
    line,
  ])
  // Either the address names the message or it is handed along.
  expect(way.path.endsWith('/70') || way.state?.jumpTo === '70').toBe(true)
})
