/*
 * Runs useListMoves and useFirstLoad without a rendered list: the scroller is a stub and the
 * request module is mocked, while the message store is real. The first test keeps one hook mounted
 * through an opening, a repeated jump and two failing ones, so each step starts from the state the
 * last one left.
 */
import { act, renderHook } from '@testing-library/react'
import { createRef } from 'react'
import { expect, test, vi } from 'vitest'
import { saveScrollAnchor } from '../../../core/messages/drafts'
import { serverMessage } from '../../../core/messages/fixtures'
import { applyIncomingMessage, emptyMessageWindow, type MessageWindow } from '../../../core/messages/window'
import { ApiError } from '../../../core/server/api'
import * as requests from '../messages/api'
import { useMessageStore } from '../messages/messageStore'
import { buildMessageRows } from './messageRows'
import { type MessageListHandle, useListMoves } from './useListMoves'
import { useFirstLoad } from './useShownWindow'

vi.mock('../messages/api')

const CHANNEL = serverMessage(1).channelId

test('a jump leads to the message at which the list opened as often as it is requested, and highlights it each time', async () => {
  vi.useFakeTimers()
  const window = [1, 2, 3].reduce<MessageWindow>(
    (current, number) => applyIncomingMessage(current, serverMessage(number)),
    { ...emptyMessageWindow(CHANNEL), generation: 1 },
  )
  useMessageStore.setState({ channels: { [CHANNEL]: window } })
  const jumpTo = window.items[0]!.id
  const rows = buildMessageRows(window.items, null)
  const ref = createRef<MessageListHandle>()
  const scrollToIndex = vi.fn()
  const onFailure = vi.fn()
  const { result, unmount } = renderHook(() => {
    const place = { channelId: CHANNEL, shown: window, identity: 'first' }
    const moves = useListMoves({ ...place, rows, jumpTo, ref, onFailure })
    // Set during render, so the stub is there before the effects run; otherwise the check below
    // that nothing scrolls would prove nothing.
    moves.scroller.current = { scrollToIndex }
    return moves
  })
  // The list opens on row 0 by itself. The effect for `jumpTo` finds this id in `openedAt` and
  // only highlights; a later effect clears the id, so that the same jump scrolls next time.
  expect(result.current.initialIndex).toBe(0)
  expect(scrollToIndex).not.toHaveBeenCalled()

  act(() => void vi.advanceTimersByTime(1500))
  act(() => ref.current!.jumpTo(jumpTo))
  expect(scrollToIndex).toHaveBeenCalledWith(expect.objectContaining({ index: 0 }))
  act(() => void vi.advanceTimersByTime(1500))
  // 3000 ms after the opening, the first highlight would be over. The second jump began a new wait
  // of 2000 ms, which ends within the next 600.
  expect(result.current.highlightId).toBe(jumpTo)
  act(() => void vi.advanceTimersByTime(600))
  expect(result.current.highlightId).toBeNull()
  vi.useRealTimers()

  // If its page cannot be loaded, the jump says so, and the list stays where it was.
  useMessageStore.setState({ channels: { [CHANNEL]: { ...window, isCurrent: true } } })
  vi.mocked(requests.fetchMessages).mockRejectedValueOnce(new ApiError(0, 'NETWORK', ''))
  act(() => ref.current!.jumpTo('77'))
  await vi.waitFor(() => expect(onFailure).toHaveBeenLastCalledWith(true))
  expect(useMessageStore.getState().channels[CHANNEL]!.items).toBe(window.items)

  // No failure is reported after the user has gone elsewhere.
  vi.mocked(requests.fetchMessages).mockRejectedValueOnce(new ApiError(0, 'NETWORK', ''))
  act(() => ref.current!.jumpTo('77'))
  // The cleanups report false and then empty `tell`, so the rejection that settles in the next act
  // reaches nobody.
  unmount()
  await act(async () => {})
  expect(onFailure).toHaveBeenLastCalledWith(false)
})

test.each([
  ['a conversation that is opened begins with its newest page', false, 'loadLatest'],
  ['a lost connection leaves the reader with the older messages on the screen', true, 'loadAround'],
] as const)('%s', (_, isReading, wanted) => {
  const loads = { loadLatest: vi.fn(async () => {}), loadAround: vi.fn(async () => {}) }
  useMessageStore.setState({ channels: {}, ...loads })
  saveScrollAnchor(CHANNEL, '5')
  renderHook(() => useFirstLoad(CHANNEL, undefined, isReading))
  // Lists every load that ran, so a call of the other one fails the case too.
  expect(Object.keys(loads).filter((name) => loads[name as keyof typeof loads].mock.calls.length > 0)).toEqual([wanted])
})
