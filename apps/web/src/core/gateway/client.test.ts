/*
 * Tests the gateway client against a fake socket, broadcast channel and lock, all driven by fake
 * timers. Each `openTab` starts a client in the same window, so several clients act as several
 * tabs: one gets the lock and speaks on its socket, and the others follow it over the channel. A
 * test usually brings the leader up with `becomeReady`, then injects a failure or message and
 * checks the sockets, the frames sent, and the states and events each tab saw. Since fakes keep
 * static lists, they are emptied before every test.
 */
import { GatewayOp } from '@kelva/contract/protocol'
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { readyOf, userOf } from '../realtime/fixtures'
import * as api from '../server/api'
import { GatewayClient, type GatewayHooks } from './client'

vi.mock('../server/api', () => ({ refreshSession: vi.fn(), refreshFailureReason: null }))

/**
 * Records every socket ever made, with what was sent on it and how it was closed. Nothing happens
 * by itself: the test plays the server through `receive`, `dispatch` and `fail`.
 */
class FakeSocket {
  static readonly OPEN = 1
  static all: FakeSocket[] = []
  static get open(): FakeSocket[] {
    return FakeSocket.all.filter(({ readyState }) => readyState === 1)
  }
  /** The socket in use: tabs that did not become the leader may have opened another one. */
  static get last(): FakeSocket {
    // An open socket that has sent something belongs to the leader. Before anything was sent, or
    // after that socket has ended, the newest one counts.
    return FakeSocket.open.findLast(({ sent }) => sent.length > 0) ?? FakeSocket.all.at(-1)!
  }
  readyState = 1
  sent: { op: number; d: unknown }[] = []
  closedWith: unknown[] | null = null
  onmessage: ((event: { data: string }) => void) | null = null
  onclose: ((event: { code: number }) => void) | null = null

  constructor(readonly url: string) {
    FakeSocket.all.push(this)
  }
  send(text: string) {
    this.sent.push(JSON.parse(text))
  }
  /** Like a browser on a dead network: the close event may never come. */
  close(...reason: unknown[]) {
    this.readyState = 2
    // `onclose` is not called, so a client that waited for it would hang.
    this.closedWith = reason
  }
  receive(op: number, d?: unknown, rest: object = {}) {
    this.onmessage?.({ data: JSON.stringify({ op, d, ...rest }) })
  }
  dispatch(t: string, d: unknown, s = 1) {
    this.receive(GatewayOp.DISPATCH, d, { t, s })
  }
  fail(code: number) {
    this.readyState = 3
    this.onclose?.({ code })
  }
}

/**
 * All instances share one channel, whatever name they were given.
 */
class FakeChannel {
  static open = new Set<FakeChannel>()
  onmessage: ((event: { data: unknown }) => void) | null = null
  constructor() {
    FakeChannel.open.add(this)
  }
  postMessage(message: unknown) {
    // Copied like a real message, so tabs cannot share objects by accident.
    const data = structuredClone(message)
    for (const other of FakeChannel.open) {
      // Delivery is delayed and skips the sender. The second check covers a tab that closes
      // between sending and delivery.
      if (other !== this) queueMicrotask(() => FakeChannel.open.has(other) && other.onmessage?.({ data }))
    }
  }
  close() {
    FakeChannel.open.delete(this)
  }
}

/** Grants one holder at a time, in the order of the requests. */
function fakeLocks() {
  let queue: Promise<unknown> = Promise.resolve()
  return {
    request: (_name: string, callback: () => unknown) => {
      // The lock is held until the promise returned by the callback settles; only then does the
      // next request in the chain run its own callback.
      const held = queue.then(callback)
      queue = held
      return held
    },
  }
}

/**
 * Read by the spy on `navigator.onLine` at every access, so a test can change it midway. The
 * matching event has to be dispatched separately.
 */
let online = true
let clients: GatewayClient[] = []

/**
 * The given hooks come last and replace the defaults. Without `getUserId`, the tab does not say
 * whose it is.
 */
function openTab(hooks: Partial<GatewayHooks> = {}) {
  const events: string[] = []
  const states: string[] = []
  const expired = vi.fn()
  const client = new GatewayClient({
    getToken: () => 'token',
    onSessionExpired: expired,
    snapshot: () => null,
    onState: (state) => states.push(state),
    onDispatch: (event) => events.push(event),
    ...hooks,
  })
  clients.push(client)
  client.start()
  return { client, events, states, expired }
}

/**
 * Runs pending promises and timers that are due, without moving the clock. Heartbeats and waits
 * set for later do not fire.
 */
const settle = () => vi.advanceTimersByTimeAsync(0)
const ready = readyOf()

/**
 * The first `settle` lets the lock be granted, and the last one lets the news reach the other
 * tabs. The sequence number 7 is what later heartbeats and resumes refer to.
 */
async function becomeReady() {
  await settle()
  FakeSocket.last.receive(GatewayOp.HELLO, { heartbeatInterval: 1000 })
  FakeSocket.last.dispatch('READY', ready, 7)
  await settle()
}

beforeEach(() => {
  vi.useFakeTimers()
  // Waits contain a random part; with 0.5 they become the exact numbers used below, such as 750
  // for the first reconnect.
  vi.spyOn(Math, 'random').mockReturnValue(0.5)
  vi.spyOn(navigator, 'onLine', 'get').mockImplementation(() => online)
  vi.mocked(api.refreshSession).mockReset().mockResolvedValue(null)
  vi.stubGlobal('WebSocket', FakeSocket)
  vi.stubGlobal('BroadcastChannel', FakeChannel)
  // Not undone by `unstubAllGlobals`; being configurable, it can be defined again for the next
  // test with an empty queue.
  Object.defineProperty(navigator, 'locks', { value: fakeLocks(), configurable: true })
  Object.assign(api, { refreshFailureReason: null })
  FakeSocket.all = []
  FakeChannel.open.clear()
  online = true
})
afterEach(() => {
  // Stopped while the fakes are still in place, so that no client goes on into the next test.
  for (const client of clients) client.stop()
  clients = []
  vi.unstubAllGlobals()
  vi.useRealTimers()
})

describe('one tab', () => {
  test('identifies, and after a loss resumes where it was', async () => {
    const { states } = openTab()
    await becomeReady()
    expect(FakeSocket.last.url).toMatch(/\?v=1&encoding=json$/)
    expect(FakeSocket.last.sent).toEqual([
      {
        op: GatewayOp.IDENTIFY,
        d: { token: 'token', properties: { platform: 'web', client_version: '0.1.0' }, presence: { idle: false } },
      },
    ])
    // The acknowledgement carries a newer sequence number than READY did, so the resume must say 9
    // and not 7.
    FakeSocket.last.receive(GatewayOp.HEARTBEAT_ACK, null, { s: 9 })
    FakeSocket.last.fail(4009)
    await vi.advanceTimersByTimeAsync(750)
    FakeSocket.last.receive(GatewayOp.HELLO, {})
    await settle()
    expect(FakeSocket.last.sent).toEqual([
      { op: GatewayOp.RESUME, d: { token: 'token', sessionId: 'session-1', seq: 9 } },
    ])
    FakeSocket.last.dispatch('RESUMED', {})
    expect(states).toEqual(['connecting', 'connected', 'reconnecting', 'connected'])
  })

  test.each([
    ['a lost session', () => FakeSocket.last.fail(4007)],
    ['a session that cannot be resumed', () => FakeSocket.last.receive(GatewayOp.INVALID_SESSION)],
  ])('%s leads to a new one', async (_, lose) => {
    openTab()
    await becomeReady()
    lose()
    // Long enough for both cases: 750 after a lost socket, 650 + 750 = 1400 after a refused
    // session.
    await vi.advanceTimersByTimeAsync(1500)
    expect(FakeSocket.all).toHaveLength(2)
    FakeSocket.last.receive(GatewayOp.HELLO, {})
    await settle()
    expect(FakeSocket.last.sent).toMatchObject([{ op: GatewayOp.IDENTIFY }])
  })

  test('a silent server is left at once, even if the socket never reports its end', async () => {
    openTab()
    await becomeReady()
    const dead = FakeSocket.last
    // The first heartbeat comes after half the interval of 1000. The next is due at 1500, and as
    // no answer has come by then, the socket is given up.
    await vi.advanceTimersByTimeAsync(500)
    expect(dead.sent.at(-1)).toEqual({ op: GatewayOp.HEARTBEAT, d: 7 })
    await vi.advanceTimersByTimeAsync(1000)
    expect(dead.closedWith).toEqual([4000, 'heartbeat timeout'])
    await vi.advanceTimersByTimeAsync(750)
    expect(FakeSocket.all).toHaveLength(2)
    // Late signs of life from the abandoned socket must not start another reconnect. The 10
    // seconds stay below the 15 after which the second socket would be dropped for lack of a
    // greeting.
    dead.fail(1006)
    dead.dispatch('MESSAGE_CREATE', {}, 99)
    await vi.advanceTimersByTimeAsync(10_000)
    expect(FakeSocket.all).toHaveLength(2)
  })

  test('waits longer after every failure, and says so from the third on', async () => {
    const { states, client } = openTab()
    await settle()
    // The wait doubles from 750 up to 12,000 and then stays at 22,500. Stopping one millisecond
    // short proves that no attempt comes early.
    for (const wait of [750, 1500, 3000, 6000, 12_000, 22_500, 22_500]) {
      FakeSocket.last.fail(1006)
      const sockets = FakeSocket.all.length
      await vi.advanceTimersByTimeAsync(wait - 1)
      expect(FakeSocket.all).toHaveLength(sockets)
      await vi.advanceTimersByTimeAsync(1)
      expect(FakeSocket.all).toHaveLength(sockets + 1)
    }
    expect(states.slice(0, 7)).toEqual([
      'connecting',
      'reconnecting',
      'connecting',
      'reconnecting',
      'connecting',
      'disconnected',
      'connecting',
    ])
    FakeSocket.last.fail(1006)
    // Connects at once instead of sitting out the wait.
    client.retry()
    expect(states.at(-1)).toBe('connecting')
  })

  test('a restarted server that has lost the session is asked again soon, and ever more rarely if it takes no new one', async () => {
    openTab()
    await becomeReady()
    for (const wait of [750, 1500, 3000, 6000]) {
      FakeSocket.last.fail(1006)
      await vi.advanceTimersByTimeAsync(wait)
    }
    // Four failures have raised the wait to 6000, but the server's answer sets it back to 750,
    // with 650 on top. Sessions refused one after another then make it grow again.
    for (const wait of [750, 1500, 3000]) {
      const sockets = FakeSocket.all.length
      FakeSocket.last.receive(GatewayOp.INVALID_SESSION)
      await vi.advanceTimersByTimeAsync(650 + wait - 1)
      expect(FakeSocket.all).toHaveLength(sockets)
      await vi.advanceTimersByTimeAsync(1)
      expect(FakeSocket.all).toHaveLength(sockets + 1)
    }
  })

  test('a server that takes the connection and says nothing is left', async () => {
    openTab()
    await settle()
    const mute = FakeSocket.last
    await vi.advanceTimersByTimeAsync(15_000)
    expect(mute.closedWith).toEqual([4000, 'no greeting'])
    await vi.advanceTimersByTimeAsync(750)
    await becomeReady()
    // The mended connection must not be given up as well.
    await vi.advanceTimersByTimeAsync(500)
    expect(FakeSocket.all).toHaveLength(2)
  })

  test('a refused token is renewed; a refused renewal signs out', async () => {
    const { expired } = openTab()
    await becomeReady()
    FakeSocket.last.fail(4004)
    await vi.advanceTimersByTimeAsync(750)
    expect(expired).not.toHaveBeenCalled()
    expect(FakeSocket.all).toHaveLength(2)
    // Until now the renewal gave no reason for failing, so the client just tried again. This
    // reason makes it final.
    Object.assign(api, { refreshFailureReason: 'unauthorized' })
    FakeSocket.last.fail(4004)
    await settle()
    expect(expired).toHaveBeenCalledOnce()
  })

  test('a renewal that ends after signing out and in again does not touch the new connection', async () => {
    const { client, expired } = openTab()
    await becomeReady()
    let answer = (_: null) => {}
    // Holds the renewal open, so that it can be answered after the client was stopped and started
    // again.
    vi.mocked(api.refreshSession).mockReturnValue(new Promise((resolve) => (answer = resolve)))
    FakeSocket.last.fail(4004)
    client.stop()
    client.start()
    await settle()
    Object.assign(api, { refreshFailureReason: 'unauthorized' })
    answer(null)
    await vi.advanceTimersByTimeAsync(10_000)
    expect(expired).not.toHaveBeenCalled()
    // The original socket and the one of the new start; the late answer opens none.
    expect(FakeSocket.all).toHaveLength(2)
  })

  test('the server’s greeting may come before the tab has become the leader', async () => {
    openTab()
    // The socket is opened in `start`, before the lock is granted, so a greeting can arrive this
    // early. It has to be kept until the tab may identify itself.
    FakeSocket.last.receive(GatewayOp.HELLO, {})
    expect(FakeSocket.last.sent).toEqual([])
    await settle()
    expect(FakeSocket.last.sent).toMatchObject([{ op: GatewayOp.IDENTIFY }])
    expect(FakeSocket.all).toHaveLength(1)
  })

  test('if the network is lost before the tab becomes the leader, the early socket is closed too', async () => {
    const { states } = openTab()
    FakeSocket.last.receive(GatewayOp.HELLO, {})
    online = false
    dispatchEvent(new Event('offline'))
    await settle()
    // Nothing was sent on the early socket, yet it must not stay open beside the later one.
    expect(FakeSocket.open).toHaveLength(0)
    online = true
    dispatchEvent(new Event('online'))
    await becomeReady()
    expect(FakeSocket.open).toHaveLength(1)
    expect(states.at(-1)).toBe('connected')
  })

  test('starting, stopping and starting again opens one connection', async () => {
    const { client } = openTab()
    client.stop()
    client.start()
    await settle()
    expect(FakeSocket.open).toHaveLength(1)
    expect(client.isLeader).toBe(true)
  })

  test('a connection that outlives a short network loss is connected again', async () => {
    const { states } = openTab()
    await becomeReady()
    online = false
    dispatchEvent(new Event('offline'))
    online = true
    dispatchEvent(new Event('online'))
    // No time passes between the two events, and the same socket goes on without a new handshake.
    expect(states).toEqual(['connecting', 'connected', 'offline', 'connected'])
    expect(FakeSocket.all).toHaveLength(1)
  })

  test('a connection lost while offline waits for the network', async () => {
    const { states } = openTab()
    await becomeReady()
    online = false
    dispatchEvent(new Event('offline'))
    FakeSocket.last.fail(1006)
    // Far beyond the longest wait of 22,500, so no timer is running that would connect without a
    // network.
    await vi.advanceTimersByTimeAsync(120_000)
    expect(FakeSocket.all).toHaveLength(1)
    online = true
    dispatchEvent(new Event('online'))
    expect(FakeSocket.all).toHaveLength(2)
    expect(states.at(-1)).toBe('reconnecting')
  })

  test('an unreadable frame does no harm', async () => {
    const { events } = openTab()
    await becomeReady()
    // Cut off in the middle, so parsing it fails; the next frame must still get through.
    FakeSocket.last.onmessage?.({ data: '{"op":' })
    FakeSocket.last.dispatch('MESSAGE_CREATE', {})
    expect(events).toEqual(['READY', 'MESSAGE_CREATE'])
  })
})

describe('several tabs', () => {
  test('share one connection in both directions, and the next one takes over', async () => {
    const first = openTab()
    await becomeReady()
    const second = openTab()
    await settle()
    expect(second.events).toEqual(['READY'])
    // A following tab goes straight to connected, since it takes over the state of a living
    // connection.
    expect(second.states).toEqual(['connected'])
    // The answer to the second tab's greeting is nothing new to anybody else.
    const third = openTab()
    await settle()
    expect(second.events).toEqual(['READY'])
    expect(third.events).toEqual(['READY'])

    FakeSocket.last.dispatch('MESSAGE_CREATE', {})
    second.client.send(GatewayOp.TYPING_START, { channelId: '21' })
    await settle()
    expect(second.events).toEqual(['READY', 'MESSAGE_CREATE'])
    expect(FakeSocket.last.sent.at(-1)).toEqual({ op: GatewayOp.TYPING_START, d: { channelId: '21' } })
    expect(FakeSocket.open).toHaveLength(1)

    first.client.stop()
    // The lock passes to the second tab in the order of the requests, and it opens a session of
    // its own. Hence the second READY for the third tab.
    await becomeReady()
    expect(FakeSocket.open).toHaveLength(1)
    expect(second.client.isLeader).toBe(true)
    expect(third.events).toEqual(['READY', 'MESSAGE_CREATE', 'READY'])
  })

  test('nobody is greeted with the data of the account before', async () => {
    const first = openTab()
    await becomeReady()
    first.client.stop()
    // The new connection has had no READY yet, so there is nothing to greet another tab with. The
    // data from before the stop must be gone.
    first.client.start()
    await settle()
    const second = openTab()
    await settle()
    expect(second.events).toEqual([])
  })

  test('a tab that is signed in as somebody else stays out, and makes the leader check who is signed in', async () => {
    openTab({ getUserId: () => userOf('1').id })
    await becomeReady()
    const other = openTab({ getUserId: () => userOf('2').id })
    await settle()
    // The leader gets a new session before it has noticed.
    FakeSocket.last.dispatch('READY', ready, 8)
    FakeSocket.last.dispatch('MESSAGE_CREATE', {})
    other.client.send(GatewayOp.PRESENCE_UPDATE, { status: 'dnd' })
    await settle()
    expect(other.events).toEqual([])
    // Only the identification of the leader: the presence change of the other person did not go
    // out under the wrong account.
    expect(FakeSocket.last.sent).toHaveLength(1)
    expect(api.refreshSession).toHaveBeenCalledOnce()
    // Its own socket, on which it says nothing, is ended by the server.
    FakeSocket.all.at(-1)?.fail(1000)
    // Enough for a reconnect after 750, which must not happen. It stays below the 1500 at which
    // the leader would miss its heartbeat answer.
    await vi.advanceTimersByTimeAsync(1000)
    expect(FakeSocket.all).toHaveLength(2)
  })

  test('a tab that opens before its person is known takes nobody’s state until then', async () => {
    openTab({ getUserId: () => ready.user.id })
    await becomeReady()
    let userId: string | null = null
    const early = openTab({ getUserId: () => userId })
    FakeSocket.last.dispatch('READY', ready, 8)
    await settle()
    expect(early.events).toEqual([])
    userId = ready.user.id
    // Has to be called once the person is known; the READY sent earlier was passed over and is not
    // delivered by itself.
    early.client.greet()
    await settle()
    expect(early.events).toEqual(['READY'])
  })

  test('one tab’s members stay live when another stops showing the same', async () => {
    const first = openTab()
    await becomeReady()
    const second = openTab()
    await settle()
    const show = async ({ client }: typeof first, memberList: boolean) => {
      client.send(GatewayOp.SUBSCRIBE_CHANNEL_VIEW, { communityId: '10', memberList })
      await settle()
    }
    // Leaves out the identification, which is the first frame.
    const asked = () => FakeSocket.last.sent.slice(1).map(({ d }) => (d as { memberList: boolean }).memberList)
    await show(first, true)
    await show(second, true)
    // Held back, because the first tab still shows the list: the server would otherwise stop its
    // updates too. Only when the first tab stops as well does false go out.
    await show(second, false)
    expect(asked()).toEqual([true, true])
    await show(first, false)
    expect(asked()).toEqual([true, true, false])
  })

  test('a following tab can ask whether the connection lives', async () => {
    openTab()
    await becomeReady()
    const onRaw = vi.fn()
    const second = openTab({ onRaw })
    await settle()
    second.client.send(GatewayOp.HEARTBEAT, null)
    await settle()
    // The follower sends null and the leader fills in its own last sequence number, 7. As the
    // clock stands still, this is not the regular heartbeat.
    expect(FakeSocket.last.sent.at(-1)).toEqual({ op: GatewayOp.HEARTBEAT, d: 7 })
    FakeSocket.last.receive(GatewayOp.HEARTBEAT_ACK)
    await settle()
    expect(onRaw).toHaveBeenCalledWith(GatewayOp.HEARTBEAT_ACK, undefined)
  })

  test('a following tab can have the connection tried again', async () => {
    openTab()
    await becomeReady()
    const second = openTab()
    await settle()
    FakeSocket.last.fail(1006)
    await settle()
    second.client.retry()
    // The clock does not move, so the new socket comes from the request and not from the end of
    // the 750 wait.
    await settle()
    expect(FakeSocket.open).toHaveLength(1)
  })

  test('all tabs come back from a short network loss', async () => {
    openTab()
    await becomeReady()
    const second = openTab()
    await settle()
    // All clients listen to the same window, so both hear the loss and the return directly.
    dispatchEvent(new Event('offline'))
    await settle()
    dispatchEvent(new Event('online'))
    await settle()
    expect(second.states.at(-1)).toBe('connected')
  })
})
