/*
 * Follows an open conversation through a lost session, a refusal and a change of permissions, by
 * the message texts on the screen. The hooks and both stores are real; only the requests are
 * mocked, and their answers are handed out in the order in which they were queued. An answer
 * therefore has to be queued before the step that sends its request.
 */
import { permissionMask } from '@kelva/contract/permissions'
import { act, renderHook } from '@testing-library/react'
import { beforeEach, expect, test, vi } from 'vitest'
import { CHANNEL, ME, serverMessage, serverMessages } from '../../../core/messages/fixtures'
import { channelOf, communityOf, readyOf, roleOf } from '../../../core/realtime/fixtures'
import { useGatewayStore } from '../../../core/realtime/store'
import { ApiError } from '../../../core/server/api'
import * as requests from '../messages/api'
import { useMessageStore } from '../messages/messageStore'
import { installThreadSync } from '../threads/threadSync'
import { useFirstLoad, useShownWindow } from './useShownWindow'

vi.mock('../messages/api')

const server = vi.mocked(requests)
const store = () => useMessageStore.getState()

const openConversation = () =>
  renderHook(() => {
    const { window, shown } = useShownWindow(CHANNEL)
    // Rows on the screen count as being read, which decides how the first load is done.
    useFirstLoad(CHANNEL, window, shown !== undefined)
    return shown?.items.map(({ content }) => content)
  })

/** A conversation that is open when its gateway session is lost. */
async function loseSession(answer: ApiError) {
  vi.useFakeTimers()
  server.fetchMessages.mockResolvedValueOnce(serverMessages(1, 3))
  store().onReady('first', ME.id)
  const view = openConversation()
  await act(() => vi.advanceTimersByTimeAsync(0))
  // One refusal is for the request that the new session causes, the other for a first retry, if
  // there is one.
  server.fetchMessages.mockRejectedValueOnce(answer).mockRejectedValueOnce(answer)
  await act(async () => store().onReady('second', ME.id))
  return view.result
}

beforeEach(() => {
  // A test may leave a queued refusal behind, as the one with FORBIDDEN does; without the reset
  // the next test would get it.
  vi.resetAllMocks()
  vi.useRealTimers()
  store().reset()
})

test('if a busy server refuses a page, the rows live on meanwhile, and it comes later', async () => {
  const shown = await loseSession(new ApiError(503, 'UNAVAILABLE', '', undefined, 5))
  expect(shown.current).toEqual(['mesaj 1', 'mesaj 2', 'mesaj 3'])
  // The answer carries the nonce of the body that is sent. The message has to show up once, not as
  // a local row and a second one from the server.
  server.createMessage.mockResolvedValueOnce(serverMessage(5, { content: 'orada mısınız', nonce: 'n', author: ME }))
  const body = { content: 'orada mısınız', nonce: 'n' }
  await act(() => store().send({ channelId: CHANNEL, communityId: null, author: ME, body }))
  expect(shown.current).toEqual(['mesaj 1', 'mesaj 2', 'mesaj 3', 'orada mısınız'])

  await act(async () => store().applyCreate(serverMessage(6, { content: 'buradayız' })))
  expect(shown.current?.at(-1)).toBe('buradayız')
  await act(() => store().toggleReaction(CHANNEL, serverMessage(3).id, '👍'))
  expect(server.setReaction).toHaveBeenCalledOnce()

  server.fetchMessages.mockResolvedValueOnce([...serverMessages(1, 4), serverMessage(5, { content: 'orada mısınız' })])
  await act(() => vi.advanceTimersByTimeAsync(4900))
  // These are the first page and one refusal; nothing was asked again within 4.9 seconds. The
  // second refusal is still queued, so the page above answers the request after the next one.
  expect(server.fetchMessages).toHaveBeenCalledTimes(2)
  await act(() => vi.advanceTimersByTimeAsync(10_000))
  // The page replaces the rows: message 4, which was missed, comes in, and message 6, which the
  // page does not hold, goes.
  expect(shown.current).toEqual(['mesaj 1', 'mesaj 2', 'mesaj 3', 'mesaj 4', 'orada mısınız'])
})

test('a moment in which the server knows no session takes nobody’s conversation away', async () => {
  const shown = await loseSession(new ApiError(401, 'UNAUTHORIZED', ''))
  expect(shown.current).toHaveLength(3)
  server.fetchMessages.mockResolvedValueOnce(serverMessages(1, 4))
  await act(() => vi.advanceTimersByTimeAsync(10_000))
  expect(shown.current).toHaveLength(4)
})

test('people who may no longer read a conversation do not keep it on the screen', async () => {
  const shown = await loseSession(new ApiError(403, 'FORBIDDEN', ''))
  expect(shown.current).toBeUndefined()
  await act(() => vi.advanceTimersByTimeAsync(60_000))
  // A minute brings no retry: the two calls are the first page and the refused one.
  expect(server.fetchMessages).toHaveBeenCalledTimes(2)
})

test('a conversation that was refused once is asked for again when it is opened again', async () => {
  server.fetchMessages.mockRejectedValueOnce(new ApiError(403, 'MISSING_PERMISSIONS', ''))
  const { unmount } = openConversation()
  await act(async () => {})
  expect(store().channels[CHANNEL]?.status).toBe('error')
  unmount()
  server.fetchMessages.mockResolvedValueOnce(serverMessages(1, 2))
  const { result } = openConversation()
  await act(async () => {})
  expect(result.current).toEqual(['mesaj 1', 'mesaj 2'])
  expect(server.fetchMessages).toHaveBeenCalledTimes(2)
})

test('whoever may read the history from now on sees it at once', async () => {
  installThreadSync()
  const everyone = roleOf('5', { isEveryone: true, permissions: '0' })
  const community = communityOf('5', { roles: [everyone], channels: [channelOf('5', CHANNEL)] })
  useGatewayStore.getState().apply('READY', readyOf({ communities: [community] }))
  server.fetchMessages.mockResolvedValueOnce([])
  const { result } = openConversation()
  await act(async () => {})
  // Nothing is mounted again here, so the role update itself has to cause the second request, and
  // the answer must be waiting by then.
  server.fetchMessages.mockResolvedValueOnce(serverMessages(1, 2))
  const permissions = permissionMask('VIEW_CHANNEL', 'READ_MESSAGE_HISTORY').toString()
  const role = { ...everyone, permissions }
  await act(async () => useGatewayStore.getState().apply('COMMUNITY_ROLE_UPDATE', { communityId: '5', role }))
  expect(result.current).toEqual(['mesaj 1', 'mesaj 2'])
})
