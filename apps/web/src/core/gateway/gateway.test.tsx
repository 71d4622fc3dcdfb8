import { GatewayOp } from '@kelva/contract/protocol'
import { render, screen, waitFor } from '@testing-library/react'
import { useEffect, useState } from 'react'
import { beforeEach, expect, test, vi } from 'vitest'
import { applySession } from '../account/session'
import { partialEvent, readyOf, userOf } from '../realtime/fixtures'
import { useGatewayStore } from '../realtime/store'
import { gateway, handleDispatch, onAnyEvent, onEvents, onNews } from './gateway'
import { newestState } from './newestState'

const EVENTS = 200

/** Changes its state again after each change, like a list that measures its rows. */
function Follower() {
  const people = useGatewayStore((state) => Object.keys(state.relationships).length)
  const [measured, setMeasured] = useState(0)
  useEffect(() => setMeasured(people), [people])
  return <output>{measured}</output>
}

class FakeSocket {
  static readonly OPEN = 1
  static last: FakeSocket
  readyState = 1
  send() {}
  onmessage: (message: { data: string }) => void = () => {}
  constructor() {
    FakeSocket.last = this
  }
  close() {}
}

const receive = (t: string, d: unknown, s = 1) =>
  FakeSocket.last.onmessage({ data: JSON.stringify({ op: GatewayOp.DISPATCH, t, d, s }) })

beforeEach(() => {
  vi.stubGlobal('BroadcastChannel', undefined)
  vi.stubGlobal('WebSocket', FakeSocket)
  gateway.start()
  return () => {
    gateway.stop()
    vi.unstubAllGlobals()
  }
})

test('a burst of events reaches the screen whole', async () => {
  render(<Follower />)
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', false)
  for (let count = 1; count <= EVENTS; count++) {
    receive('RELATIONSHIP_ADD', { user: userOf(String(count)), type: 'FRIEND' }, count)
    // React can render now, but nothing else gets a turn.
    for (let step = 0; step < 5; step++) await Promise.resolve()
  }
  await waitFor(() => expect(screen.getByRole('status').textContent).toBe(String(EVENTS)))
})

test('a listener that fails costs nobody an event, and what came for the last person reaches no other', async () => {
  const signIn = (id: string) => applySession({ accessToken: id, user: userOf(id) })
  const heard: string[] = []
  const stops = [
    onAnyEvent(() => {
      throw new Error('This listener fails.')
    }),
    onEvents({ PRESENCE_UPDATE: ({ userId }) => heard.push(userId) }),
  ]
  signIn('1')
  for (const userId of ['5', '6']) receive('PRESENCE_UPDATE', { userId, status: 'online', activities: [] })
  await waitFor(() => expect(heard).toEqual(['5', '6']))
  receive('PRESENCE_UPDATE', { userId: '7', status: 'online', activities: [] })
  signIn('2')
  gateway.start()
  receive('PRESENCE_UPDATE', { userId: '8', status: 'online', activities: [] })
  await waitFor(() => expect(heard).toEqual(['5', '6', '8']))
  for (const stop of stops) stop()
})

test('news from before its code is loaded is told once, and never in a new session or to another person', () => {
  const call = (id: string) => handleDispatch(...partialEvent('CALL_CREATE', { id, channelId: id, voiceStates: [] }))
  const heard: string[] = []
  const load = () => onNews({ CALL_CREATE: ({ id }) => heard.push(id) })
  applySession({ accessToken: '1', user: userOf('1') })
  call('5')
  handleDispatch('READY', readyOf())
  call('6')
  const unload = load()
  call('7')
  unload()
  load()()
  expect(heard.splice(0)).toEqual(['6', '7'])

  call('8')
  applySession({ accessToken: '2', user: userOf('2') })
  load()()
  expect(heard).toEqual([])
})

test('a message right after another waits for those that follow, keeps its place, and never waits on a hidden page', async () => {
  // The clock is stopped, while the event loop continues.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'performance'] })
  const heard: string[] = []
  const stop = onAnyEvent(([name]) => heard.push(name))
  const receiveInTurn = async (name: string) => {
    receive(name, { id: '9', channelId: '8', author: null })
    for (let turn = 0; turn < 3; turn++) await new Promise(setImmediate)
    return heard.splice(0)
  }
  expect(await receiveInTurn('MESSAGE_CREATE')).toEqual(['MESSAGE_CREATE'])
  expect(await receiveInTurn('MESSAGE_CREATE')).toEqual([])
  expect(await receiveInTurn('MESSAGE_DELETE')).toEqual(['MESSAGE_CREATE', 'MESSAGE_DELETE'])
  expect(await receiveInTurn('MESSAGE_CREATE')).toEqual([])
  vi.advanceTimersByTime(100)
  expect(heard.splice(0)).toEqual(['MESSAGE_CREATE'])
  vi.spyOn(document, 'hidden', 'get').mockReturnValue(true)
  expect(await receiveInTurn('MESSAGE_CREATE')).toEqual(['MESSAGE_CREATE'])
  stop()
  vi.useRealTimers()
})

test('the newest state has all events before a sign of life; a connection that gives none is replaced', async () => {
  vi.useFakeTimers()
  const living = FakeSocket.last
  const answer = (op: number) => FakeSocket.last.onmessage({ data: JSON.stringify({ op }) })
  receive('READY', readyOf())
  const asked = newestState()
  receive('RELATIONSHIP_ADD', { user: userOf('5'), type: 'FRIEND' })
  answer(GatewayOp.HEARTBEAT_ACK)
  expect(Object.keys((await asked).relationships)).toEqual(['5'])
  await vi.advanceTimersByTimeAsync(5000)
  expect(FakeSocket.last).toBe(living)

  const askedAgain = newestState()
  await vi.advanceTimersByTimeAsync(5000)
  expect(FakeSocket.last).not.toBe(living)
  receive('RELATIONSHIP_ADD', { user: userOf('6'), type: 'FRIEND' })
  receive('RESUMED', {})
  expect(Object.keys((await askedAgain).relationships)).toEqual(['5', '6'])
  vi.useRealTimers()
})
