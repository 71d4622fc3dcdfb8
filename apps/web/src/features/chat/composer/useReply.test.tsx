/*
 * Checks that a reply is kept in storage between visits, and when it ends: by deletion, by the
 * user, or from another tab. Each rendered hook plays one visit or tab, and they meet only in
 * localStorage and the message store. Just the message requests are mocked.
 */
import { act, renderHook } from '@testing-library/react'
import { beforeEach, expect, test, vi } from 'vitest'
import { CHANNEL, serverMessage, serverMessages } from '../../../core/messages/fixtures'
import * as requests from '../messages/api'
import { useMessageStore } from '../messages/messageStore'
import { useReply } from './useReply'

vi.mock('../messages/api')

const open = () => renderHook(() => useReply(CHANNEL))
const shown = ({ result }: ReturnType<typeof open>) =>
  result.current[0] && [result.current[0].msg.id, result.current[0].ping]
const answer = ({ result }: ReturnType<typeof open>, number: number | null, ping = true) =>
  act(() => result.current[1](number === null ? null : { msg: serverMessage(number), ping }))

beforeEach(() => {
  localStorage.clear()
  useMessageStore.getState().reset()
})

test('what one was answering is there at the next visit, until it is deleted', async () => {
  const first = open()
  answer(first, 2, false)
  first.unmount()
  // Its page is not there yet, or another one.
  const second = open()
  expect(shown(second)).toEqual([serverMessage(2).id, false])
  const { loadLatest, applyDelete } = useMessageStore.getState()
  // The first page lacks message 2 and the second has it. Neither may be taken for a deletion.
  for (const page of [serverMessages(60, 109), serverMessages(1, 3)]) {
    vi.mocked(requests.fetchMessages).mockResolvedValueOnce(page)
    await act(() => loadLatest(CHANNEL))
    expect(shown(second)).not.toBeNull()
  }
  act(() => applyDelete({ id: serverMessage(2).id, channelId: CHANNEL }, true))
  expect(shown(second)).toBeNull()
  // A new visit reads from storage, so this proves that the stored copy is gone too.
  expect(shown(open())).toBeNull()
})

test('what was answered in another tab is not answered twice, and each tab ends only its own reply', () => {
  const key = `kelva.reply.${CHANNEL}`
  const [tab, other] = [open(), open()]
  answer(tab, 2)
  // This tab had no reply of its own, so clearing it must leave message 2 stored.
  answer(other, null)
  expect(shown(open())).toEqual([serverMessage(2).id, true])
  answer(other, 3)
  // Storage now holds message 3 while this tab was answering 2, so it must not remove it.
  answer(tab, null)
  expect(shown(open())).toEqual([serverMessage(3).id, true])

  const oldValue = localStorage.getItem(key)
  localStorage.removeItem(key)
  // Browsers send storage events only to other windows, so the test dispatches its own.
  act(() => void dispatchEvent(new StorageEvent('storage', { key, oldValue, newValue: null })))
  expect(shown(other)).toBeNull()
})
