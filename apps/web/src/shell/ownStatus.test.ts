/*
 * Plays the server's part to check when a chosen status is sent, kept, repeated or forgotten.
 * Choices go in through `setOwnStatus`, the server's answers through `handleDispatch`, and changes
 * of the connection through the gateway store. The results are read from the spied `gateway.send`
 * and from the session's `me`.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { applySession, useSessionStore } from '../core/account/session'
import { gateway, handleDispatch } from '../core/gateway/gateway'
import { partialEvent, readyOf, userOf } from '../core/realtime/fixtures'
import { useGatewayStore } from '../core/realtime/store'
import { setOwnStatus } from './ownStatus'

const online = userOf('1', { status: 'online' })

beforeEach(() => {
  vi.spyOn(gateway, 'send').mockReturnValue(undefined)
  applySession({ accessToken: 'token', user: online })
})

/**
 * The server's report about user 1, the account that `beforeEach` signs in.
 */
const serverShows = (status: string) =>
  handleDispatch(...partialEvent('PRESENCE_UPDATE', { userId: '1', status, activities: [] }))

test('a choice that a dying connection swallowed is sent again, one that had time to arrive is not', () => {
  vi.useFakeTimers()
  const reconnect = () => {
    useGatewayStore.setState({ connection: 'reconnecting' })
    // Longer than the 90 seconds after which a choice counts as arrived. It is still kept, because
    // the loss of the connection stopped that timer.
    vi.advanceTimersByTime(120_000)
    useGatewayStore.setState({ connection: 'connected' })
    handleDispatch(...partialEvent('RESUMED'))
  }
  useGatewayStore.setState({ connection: 'connected' })
  setOwnStatus('invisible')
  // Differs from the choice, so it neither confirms nor replaces it.
  serverShows('online')
  reconnect()
  expect(gateway.send).toHaveBeenCalledTimes(2)
  expect(gateway.send).toHaveBeenLastCalledWith(3, { status: 'invisible' })
  // This time the connection holds for over 90 seconds, so the choice is forgotten and the next
  // reconnect sends nothing.
  vi.advanceTimersByTime(120_000)
  reconnect()
  vi.useRealTimers()
  expect(gateway.send).toHaveBeenCalledTimes(2)
})

test('a record that left the server before the choice does not undo it', () => {
  useGatewayStore.setState({ connection: 'connected' })
  setOwnStatus('invisible')
  // The old `online` in this record is overwritten at once, while its new custom status stays.
  useSessionStore.getState().setMe({ ...online, customStatus: { emoji: null, text: 'kahve', expiresAt: null } })
  expect(useSessionStore.getState().me).toMatchObject({ status: 'invisible', customStatus: { text: 'kahve' } })
  // Confirms the choice, so from here on a record's status is taken as it comes.
  serverShows('invisible')
  useSessionStore.getState().setMe({ ...online, status: 'dnd' })
  expect(useSessionStore.getState().me?.status).toBe('dnd')
})

test('a status chosen on another device is the chosen one here too, unless this one has just chosen', () => {
  useGatewayStore.setState({ connection: 'connected' })
  const chosen = () => useSessionStore.getState().me?.status
  serverShows('dnd')
  expect(chosen()).toBe('dnd')
  // To others an invisible person is offline.
  serverShows('offline')
  expect(chosen()).toBe('invisible')
  setOwnStatus('idle')
  // Ignored, because `idle` is still unconfirmed.
  serverShows('online')
  expect(chosen()).toBe('idle')
})

test.each([
  ['READY', readyOf({ user: online })],
  ['RESUMED', null],
])('a status chosen while disconnected is sent once after %s, whatever the server still believed', (event, data) => {
  useGatewayStore.setState({ connection: 'reconnecting' })
  setOwnStatus('idle')
  // Replaces `idle`; only the last choice is kept for sending.
  setOwnStatus('invisible')
  expect(gateway.send).not.toHaveBeenCalled()

  useGatewayStore.setState({ connection: 'connected' })
  handleDispatch(...partialEvent(event, data))
  // The confirmation clears the choice, so the second event finds nothing to send.
  serverShows('invisible')
  handleDispatch(...partialEvent(event, data))
  expect(vi.mocked(gateway.send).mock.calls).toEqual([[3, { status: 'invisible' }]])
})

test('a connection that outlives a short loss of the network takes the choice along', () => {
  vi.useFakeTimers()
  useGatewayStore.setState({ connection: 'offline' })
  setOwnStatus('idle')
  useGatewayStore.setState({ connection: 'connected' })
  // Neither READY nor RESUMED comes, so the 500 ms timer does the sending.
  vi.advanceTimersByTime(1000)
  vi.useRealTimers()
  expect(gateway.send).toHaveBeenCalledExactlyOnceWith(3, { status: 'idle' })
})

test('the choice of one account is not sent for the next', () => {
  useGatewayStore.setState({ connection: 'offline' })
  setOwnStatus('dnd')
  // The change of account drops the waiting `dnd`, so RESUMED has nothing to send for user 2.
  useSessionStore.getState().clear(false)
  applySession({ accessToken: 'token', user: userOf('2') })
  useGatewayStore.setState({ connection: 'connected' })
  handleDispatch(...partialEvent('RESUMED'))
  expect(gateway.send).not.toHaveBeenCalled()
})
