import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { useVoiceSessionStore } from '../../core/voice/session'
import { startActivityHeartbeat } from './activityHeartbeat'

const initial = useVoiceSessionStore.getState()
const send = vi.fn()
const reports = () => send.mock.calls.map(([, data]) => data)
const minutes = (count: number) => vi.advanceTimersByTime(count * 60_000)
let enabled = true
let stop = () => {}

beforeEach(() => {
  vi.useFakeTimers({ now: 10_000_000 })
  send.mockClear()
  enabled = true
  stop = startActivityHeartbeat({ send, myId: () => '1', enabled: () => enabled })
})
afterEach(() => {
  stop()
  useVoiceSessionStore.setState(initial, true)
  vi.useRealTimers()
})

test('reports on joining a room and every minute, with the activity of the last five', () => {
  minutes(4)
  useVoiceSessionStore.setState({ status: 'connected', speaking: { 2: true } })
  expect(reports()).toMatchObject([{ input: true, speaking: false }])
  useVoiceSessionStore.setState({ speaking: { 1: true } })
  minutes(1)
  expect(reports().at(-1)).toMatchObject({ input: false, speaking: true })
  dispatchEvent(new Event('wheel'))
  minutes(4)
  expect(reports().at(-1)).toMatchObject({ input: true, speaking: false })
  expect(reports()).toHaveLength(6)
})

test('stays silent outside of community rooms, while switched off, and after its end', () => {
  minutes(1)
  useVoiceSessionStore.setState({ status: 'connected', isCall: true })
  minutes(1)
  enabled = false
  useVoiceSessionStore.setState({ isCall: false })
  minutes(1)
  enabled = true
  stop()
  minutes(1)
  expect(send).not.toHaveBeenCalled()
})
