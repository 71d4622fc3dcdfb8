import { GatewayOp } from '@kelva/contract/protocol'
import type { ServerMessage } from '@kelva/contract/records'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { serverMessage } from '../messages/fixtures'
import { channelOf, communityOf, readyOf, userOf } from '../realtime/fixtures'

const CHANNEL = '101'
const session = (id: string) => ({ accessToken: `token ${id}`, user: userOf(id) })
const messages = (...ids: number[]) => ids.map((id) => serverMessage(id, { channelId: CHANNEL }))

class FakeSocket {
  static readonly OPEN = 1
  static all: FakeSocket[] = []
  readyState = 1
  isClosed = false
  sent: { op: number }[] = []
  onmessage = (_: { data: string }) => {}
  constructor() {
    FakeSocket.all.push(this)
  }
  send = (text: string) => void this.sent.push(JSON.parse(text))
  close() {
    this.isClosed = true
  }
  receive = (frame: object) => this.onmessage({ data: JSON.stringify(frame) })
  dispatch = (t: string, d: unknown) => this.receive({ op: GatewayOp.DISPATCH, t, d, s: 1 })
  ready = (id: string) => {
    const channels = [channelOf('10', CHANNEL)]
    this.dispatch('READY', readyOf({ user: userOf(id), communities: [communityOf('10', { channels })] }))
  }
}

let answers: Record<string, () => Response | Promise<Response>>
const asked: string[] = []

/** Lets everything run that needs no further time. */
const settle = () => new Promise((resolve) => setTimeout(resolve, 20))

/** A page at the channel, with only the first script loaded. */
async function openPage() {
  const early = await import('./early')
  await settle()
  return { early, socket: FakeSocket.all[0]! }
}

/** The rest of the code arrives. */
async function openChat() {
  await import('../gateway/gateway')
  const { installThreadSync } = await import('../../features/chat/threads/threadSync')
  const { useMessageStore } = await import('../../features/chat/messages/messageStore')
  installThreadSync()
  await settle()
  const window = () => useMessageStore.getState().channels[CHANNEL]
  return { window, shown: () => window()?.items.map(({ id }) => id), load: useMessageStore.getState().loadLatest }
}

beforeEach(() => {
  vi.resetModules()
  FakeSocket.all = []
  asked.length = 0
  answers = { refresh: () => Response.json(session('1')), messages: () => Response.json(messages(1, 2)) }
  vi.stubGlobal('BroadcastChannel', undefined)
  vi.stubGlobal('WebSocket', FakeSocket)
  vi.stubGlobal('fetch', async (url: string | URL) => {
    const name = new URL(url, location.origin).pathname.split('/').at(-1)!
    asked.push(name)
    return answers[name]!()
  })
  // biome-ignore lint/suspicious/noDocumentCookie: the page reads the same property.
  document.cookie = 'kelva_hint=1'
  history.replaceState(null, '', `/c/10/${CHANNEL}`)
})

afterEach(() => {
  vi.unstubAllGlobals()
  // biome-ignore lint/suspicious/noDocumentCookie: the page reads the same property.
  document.cookie = 'kelva_hint=; max-age=-1'
})

test('what happens between the first state and the chat is neither lost nor counted twice', async () => {
  const { socket } = await openPage()
  socket.receive({ op: GatewayOp.HELLO, d: {} })
  await settle()
  expect(socket.sent.map(({ op }) => op)).toContain(GatewayOp.IDENTIFY)
  socket.ready('1')
  const [first, second, third] = messages(1, 2, 3) as [ServerMessage, ServerMessage, ServerMessage]
  socket.dispatch('MESSAGE_CREATE', third)
  socket.dispatch('MESSAGE_DELETE', { id: first.id, channelId: CHANNEL })
  await settle()
  const like = (userId: string) =>
    socket.dispatch('MESSAGE_REACTION_ADD', { channelId: CHANNEL, messageId: second.id, emoji: '👍', userId })
  for (const userId of ['5', '6', '7', '8']) like(userId)
  await import('../gateway/gateway')
  like('9')

  const chat = await openChat()
  like('10')
  await settle()
  expect(chat.shown()).toEqual([second.id, third.id])
  expect(chat.window()?.items[0]?.reactions).toMatchObject([{ count: 6 }])
  expect(asked).toEqual(['refresh', 'messages'])
})

test('messages that could not be loaded are asked for again like all others', async () => {
  answers.messages = () => new Response('{}', { status: 503 })
  const { socket } = await openPage()
  socket.ready('1')
  const chat = await openChat()
  expect(chat.window()).toMatchObject({ status: 'error', items: [] })
  answers.messages = () => Response.json(messages(1))
  await chat.load(CHANNEL)
  expect(chat.window()).toMatchObject({ status: 'ready' })
})

test('the next person to sign in gets nothing of the last one', async () => {
  const { socket } = await openPage()
  socket.ready('1')
  const { applySession } = await import('../account/session')
  applySession(session('2'))
  expect(socket.isClosed).toBe(true)
  const { useGatewayStore } = await import('../realtime/store')
  const chat = await openChat()
  expect(useGatewayStore.getState().ready).toBe(false)
  expect(chat.window()).toBeUndefined()
})

test.each([
  ['a refused session', () => new Response('{}', { status: 401 })],
  ['a server out of reach', () => Promise.reject(new TypeError('Failed to fetch'))],
  ['an account that is too young', () => Response.json({ ...session('1'), user: { ...userOf('1'), ageBlock: {} } })],
])('%s ends the connection, and the page does not wait for it', async (_, refresh) => {
  answers.refresh = refresh
  const { early, socket } = await openPage()
  await early.connectEarly()
  expect(socket.isClosed).toBe(true)
  expect(asked).not.toContain('messages')
})

test('pages that need no gateway open no connection', async () => {
  history.replaceState(null, '', '/invite/abc')
  await openPage()
  expect(FakeSocket.all).toEqual([])
})
