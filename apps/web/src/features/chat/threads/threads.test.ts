/*
 * Runs the thread store against a stubbed fetch whose replies the tests release by hand, so that a
 * gateway event or a reset can be placed between a request and its answer. Open requests wait in
 * `answers` in the order they were sent, and `answer` settles the oldest. The store is one for the
 * whole run, so it is emptied after each test. One test also sends dispatches through
 * installThreadSync, and the last one needs only the naming function.
 */
import type { Thread } from '@kelva/contract/records'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { handleDispatch } from '../../../core/gateway/gateway'
import { serverMessage } from '../../../core/messages/fixtures'
import { channelOf, communityOf, partialEvent, readyOf } from '../../../core/realtime/fixtures'
import { useGatewayStore } from '../../../core/realtime/store'
import { threadNameFrom } from './threadName'
import { activeThreadsOf } from './threadRecords'
import { useThreadStore } from './threadStore'
import { installThreadSync } from './threadSync'

const store = () => useThreadStore.getState()
const threadOf = (id: string, fields: Partial<Thread> = {}): Thread => ({
  id,
  type: 'THREAD_PUBLIC',
  communityId: '9',
  parentId: '5',
  ownerId: '1',
  name: `thread ${id}`,
  archived: false,
  locked: false,
  messageCount: 3,
  memberCount: 1,
  lastMessageId: null,
  rateLimitPerUser: 0,
  appliedTags: [],
  ...fields,
})

/**
 * The length is the number of requests still open, by which tests show that a call was or was not
 * sent.
 */
const answers: ((response: Response) => void)[] = []
/**
 * With no open request this does nothing: a body given too early is lost, not kept for the next
 * request.
 */
const answer = (body: unknown, status = 200) => answers.shift()?.(Response.json(body, { status }))
beforeEach(() => {
  vi.stubGlobal('fetch', () => new Promise<Response>((resolve) => answers.push(resolve)))
  useGatewayStore.getState().apply('READY', readyOf())
})
afterEach(() => {
  store().reset()
  // A resolver left over here would take the first answer of the next test.
  answers.length = 0
})

test.each<[what: string, start: () => Promise<Thread>, found: object[]]>([
  [
    'a thread of its own',
    () => store().start('5', { name: 'thread 71', type: 'public' }),
    [{ threads: [threadOf('60', { name: 'thread 71', ownerId: '2' }), threadOf('71')] }],
  ],
  [
    'the thread of a message',
    () => store().startFromMessage('5', '70', 'Harita'),
    [[{ id: '70', thread: { id: '71' } }], threadOf('71')],
  ],
])('%s exists once, also when the answer was lost', async (_, start, found) => {
  // The first response is a 503, the next are the bodies in `found`. Any request beyond those gets
  // undefined instead of a response.
  const methods: string[] = []
  const queue = [Response.json({}, { status: 503 }), ...found.map((body) => Response.json(body))]
  vi.stubGlobal('fetch', async (_: string, { method = 'GET' }: RequestInit = {}) => {
    methods.push(method)
    return queue.shift()
  })
  await expect(start()).rejects.toThrow()
  // The second try has to find 71 by reading, since one POST is allowed over both calls. In the
  // first case 60 bears the same name but has another owner, so the name alone must not decide.
  expect((await start()).id).toBe('71')
  expect(methods.filter((method) => method === 'POST')).toHaveLength(1)
})

const open = () => activeThreadsOf('5', store().byId, store().deleted).map(({ id }) => id)

test('a list closes only threads that were open when it was requested and that nothing has changed since', async () => {
  store().upsert([threadOf('11'), threadOf('12'), threadOf('13', { parentId: '6' })])
  // The request leaves while 11 and 12 are open under channel 5. Then 12 is renamed and 14
  // appears, and the answer names only 15. So 11 alone is archived: 12 and 14 changed after the
  // request, and 13 belongs to channel 6.
  const loaded = store().loadActive('5')
  store().upsert([threadOf('12', { name: 'renamed' }), threadOf('14')])
  answer({ threads: [threadOf('15')] })
  await loaded
  expect(open()).toEqual(['15', '14', '12'])
  expect([store().byId['11']?.archived, store().byId['13']?.archived]).toEqual([true, false])

  const partial = store().loadActive('5')
  // A nextCursor says that the list goes on, so the absence of 14 and 12 proves nothing and both
  // stay open.
  answer({ threads: [threadOf('15')], nextCursor: '15' })
  await partial
  expect(open()).toEqual(['15', '14', '12'])
})

test('one request serves all who want a thread, and other channels are not taken for threads', async () => {
  // Three calls make two requests, because the second call for 11 joins the first and gets the
  // very same object. The answer for 12 is of type TEXT, so it becomes null and is not stored.
  const wanted = [store().ensure('11'), store().ensure('11'), store().ensure('12')]
  expect(answers).toHaveLength(2)
  answer(threadOf('11', { me: { joined: true, muted: false } }))
  answer({ ...threadOf('12'), type: 'TEXT' })
  const [first, second, other] = await Promise.all(wanted)
  expect([first?.id, second === first, other, store().byId['12']]).toEqual(['11', true, null, undefined])
})

test('an answer from before a new session is dropped', async () => {
  const fetched = store().ensure('11')
  // The reset comes while the request is open, so its answer belongs to the old state: the caller
  // gets null and nothing is stored.
  store().reset()
  answer(threadOf('11', { me: { joined: true, muted: false } }))
  expect([await fetched, store().byId]).toEqual([null, {}])
})

test('a refused follow leaves the membership as it was, and undoes neither a newer change nor a stored one', async () => {
  store().upsert([threadOf('11', { me: { joined: false, muted: true } })])
  const refused = store().join('11')
  // Joining shows at once, before the answer, and leaves `muted` alone. The 403 then puts `joined`
  // back to false.
  expect(store().byId['11']?.me).toEqual({ joined: true, muted: true })
  answer({ code: 'FORBIDDEN' }, 403)
  await expect(refused).rejects.toMatchObject({ code: 'FORBIDDEN' })
  expect(store().byId['11']?.me).toEqual({ joined: false, muted: true })

  const overtaken = store().join('11')
  // This event arrives between the join and its refusal. Undoing the join must not bring back the
  // older record, so the member count of 2 stays.
  store().applyMembers({ threadId: '11', memberCount: 2, addedUserIds: [], removedUserIds: ['1'] })
  answer({ code: 'FORBIDDEN' }, 403)
  await expect(overtaken).rejects.toBeDefined()
  expect(store().byId['11']).toMatchObject({ memberCount: 2, me: { joined: false, muted: true } })

  const lost = store().setMuted('11', false)
  answer({}, 503)
  // A 503 leaves open whether the change was stored, so the thread is read again and a second
  // request has to be awaited. What the server reports is kept, though the call itself still
  // rejects.
  await vi.waitFor(() => expect(answers).toHaveLength(1))
  answer(threadOf('11', { me: { joined: true, muted: false } }))
  await expect(lost).rejects.toBeDefined()
  expect(store().byId['11']?.me).toEqual({ joined: true, muted: false })
})

test('messages count as replies, except the opening one, old ones and system messages', () => {
  store().upsert([
    threadOf('11', {
      lastMessageId: '50',
      preview: { messageId: '51', author: null, content: '', image: null, reactionCount: 0 },
    }),
  ])
  const say = (id: string, type = 'DEFAULT') =>
    store().applyMessage(serverMessage(1, { id, channelId: '11', type }))?.messageCount
  // The count starts at 3. Message 51 is already the preview, 49 is older than the last message
  // 50, and 52 is a system message, so only 53 raises it to 4.
  expect([say('51'), say('49'), say('52', 'SYSTEM_PIN'), say('53')]).toEqual([3, 3, 3, 4])
  expect(store().applyMessage(serverMessage(1, { channelId: '99' }))).toBeNull()
})

test.each([
  ['TEXT', 'sonuncu'],
  ['FORUM', 'ilk'],
] as const)('a thread in a channel of type %s is shown with its message “%s”', (type, shown) => {
  const channels = [channelOf('9', '5', { type })]
  // The parent's type decides which message is shown, so channel 5 must be known before messages
  // arrive. A forum post keeps its first message, a thread in a text channel takes the latest.
  useGatewayStore.getState().apply('READY', readyOf({ communities: [communityOf('9', { channels })] }))
  store().upsert([threadOf('11', { preview: null })])
  for (const [number, content] of ['ilk', 'sonuncu'].entries()) {
    store().applyMessage(serverMessage(number, { channelId: '11', content }))
  }
  // The system message is the newest but must not replace the preview in either case.
  store().applyMessage(serverMessage(3, { channelId: '11', type: 'SYSTEM_PIN', content: '' }))
  expect(store().byId['11']?.preview?.content).toBe(shown)
})

test('a thread is read again when its shown message is reworded or any is deleted', async () => {
  installThreadSync()
  const preview = { messageId: '51', author: null, content: 'kötü söz', image: null, reactionCount: 0 }
  store().upsert([threadOf('11', { preview })])
  // Events are for thread 11 unless `data` names another channel, as the deletion in 99 does.
  const hear = (name: string, data: object) => handleDispatch(...partialEvent(name, { channelId: '11', ...data }))
  hear('MESSAGE_UPDATE', { id: '51', embeds: [] })
  hear('MESSAGE_UPDATE', { id: '52', content: 'başka' })
  hear('MESSAGE_DELETE', { id: '7', channelId: '99' })
  // None of the three asks for a read: the first carries no content, the second changes a message
  // that is not shown, and 99 is no known thread.
  expect(answers).toHaveLength(0)
  for (const [name, data] of [
    ['MESSAGE_UPDATE', { id: '51', content: 'düzeltildi' }],
    ['MESSAGE_DELETE', { id: '51' }],
  ] as const) {
    hear(name, data)
    expect(answers).toHaveLength(1)
    // The event's name serves as the new content, so the wait below cannot be satisfied by the
    // answer of the previous round.
    answer(threadOf('11', { preview: { ...preview, content: name } }))
    await vi.waitFor(() => expect(store().byId['11']?.preview?.content).toBe(name))
  }
})

test('the archive is read page by page, and nothing is requested after the last page', async () => {
  const archivedOf = (id: string) => threadOf(id, { archived: true })
  const list = () => store().archived['5']
  const first = store().loadArchived('5')
  answer({ threads: [archivedOf('21'), archivedOf('20')], nextCursor: '20' })
  await first
  const second = store().loadArchived('5', true)
  // Thread 20 comes on both pages and must be listed once. No nextCursor means that this page is
  // the last.
  answer({ threads: [archivedOf('20'), archivedOf('19')] })
  await second
  expect(list()).toEqual({ ids: ['21', '20', '19'], hasMore: false, cursor: null, status: 'ready' })

  await store().loadArchived('5', true)
  expect(answers).toHaveLength(0)
  // Without `true` the archive is read from the start again. A failure sets the status but keeps
  // the ids already listed, and the call does not reject.
  const anew = store().loadArchived('5')
  answer({}, 500)
  await anew
  expect(list()).toMatchObject({ ids: ['21', '20', '19'], status: 'error' })
})

test('a thread is named after the beginning of its message, with no emoji cut in half', () => {
  expect(threadNameFrom(' iki\n\n satır ')).toBe('iki satır')
  // The emoji consists of several code points joined together. It counts as one character after
  // the 39 letters and is kept whole.
  expect(threadNameFrom(`${'a'.repeat(39)}👩‍🚀 ve ötesi`)).toBe(`${'a'.repeat(39)}👩‍🚀`)
})
