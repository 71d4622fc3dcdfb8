/*
 * Tests the stores through which screens ask the shell for dialogs, together with the muted list
 * and the wallet balance. Most cases call an opening function and then read the store directly,
 * without rendering anything. The wallet cases hold back the answers of the server and release
 * them in a chosen order, to show which of two competing values wins.
 */
import type { MessageRecord, User } from '@kelva/contract/records'
import { beforeEach, expect, test, vi } from 'vitest'
import { useSessionStore } from '../account/session'
import { refreshWallet, setWallet, useWalletStore } from '../economy/wallet'
import { api } from '../server/api'
import {
  openModal,
  openPalette,
  openSearch,
  reportCommunityId,
  reportTargetKey,
  toggleProfilePopover,
  useModalStore,
  usePaletteStore,
  useProfilePopoverStore,
  useSearchStore,
} from './shellStores'

/**
 * Only the id matters here, so the rest of the user is left out; null signs out.
 */
const signIn = (id: string | null) => useSessionStore.setState({ me: id === null ? null : ({ id } as User) })

// `setState` merges, so the actions of the store survive this reset.
beforeEach(() => useSearchStore.setState({ open: false, query: '', scope: 'all', communityId: null, tab: 'messages' }))

test.each([
  ['a channel page searches its community', '/c/123/456', {}, { scope: 'community', communityId: '123' }],
  ['a conversation searches conversations', '/messages/9', {}, { scope: 'dms', communityId: null }],
  ['null asks for no community', '/c/123/456', { communityId: null }, { scope: 'all', communityId: null }],
  ['the tab stays without a query', '/home', {}, { scope: 'all', tab: 'files', query: 'old' }],
  ['a query looks for messages', '/home', { query: 'new' }, { tab: 'messages', query: 'new' }],
])('%s', (_, path, options, expected) => {
  // `openSearch` reads the path of the page, and `replaceState` changes it without loading
  // anything.
  window.history.replaceState(null, '', path)
  // Leftovers of an earlier search. Without a new query, both stay; with one, the tab goes back to
  // messages.
  useSearchStore.setState({ tab: 'files', query: 'old' })
  openSearch(options)
  expect(useSearchStore.getState()).toMatchObject({ open: true, ...expected })
})

test('the palette forgets its query when it closes', () => {
  openPalette('@ada')
  expect(usePaletteStore.getState()).toMatchObject({ open: true, query: '@ada' })
  usePaletteStore.getState().setOpen(false)
  expect(usePaletteStore.getState()).toMatchObject({ open: false, query: '' })
})

test('a profile card closes at its own anchor and moves to another', () => {
  const [first, second] = [document.createElement('a'), document.createElement('a')]
  const anchor = () => useProfilePopoverStore.getState().target?.anchor
  toggleProfilePopover('1', first)
  // Same person, other anchor: the card moves instead of closing, because both must match for it
  // to close.
  toggleProfilePopover('1', second)
  expect(anchor()).toBe(second)
  toggleProfilePopover('1', second)
  expect(anchor()).toBeUndefined()
})

test('a report belongs to the named community, else to that of the message', () => {
  const message = { id: '7', communityId: '5' } as MessageRecord
  expect(reportCommunityId({ kind: 'message', message })).toBe('5')
  // An explicit null wins over community 5 of the message; only an absent field falls back to it.
  expect(reportCommunityId({ kind: 'message', message, communityId: null })).toBeNull()
  // The part after the second colon is the community, which is empty here.
  expect(reportTargetKey({ kind: 'user', user: { id: '3' } as User })).toBe('u:3:')
})

test('the stored list of muted people is checked when it is read', async () => {
  const ids = Array.from({ length: 1500 }, (_, index) => String(index))
  localStorage.setItem('kelva.mutedUsers', JSON.stringify([7, ...ids]))
  // The list is read when its module is first evaluated, so the module has to be imported anew
  // after storage was filled.
  vi.resetModules()
  const fresh = await import('../realtime/mutedUsers')
  // The number 7 is dropped before the list is cut to 1000. Cutting first would leave only 999
  // ids.
  expect(fresh.useMutedUsersStore.getState().ids).toEqual(ids.slice(0, 1000))
  fresh.useMutedUsersStore.getState().toggle('0')
  expect([fresh.isUserMuted('0'), fresh.isUserMuted('1')]).toEqual([false, true])
  // Unmuting '0' takes one from the 1000 kept, and the shortened list is what gets stored.
  expect(JSON.parse(localStorage.getItem('kelva.mutedUsers')!)).toHaveLength(999)
})

test('the next user sees neither the balance nor the dialogs of the last one', async () => {
  signIn('1')
  const answers: ((wallet: { balance: number; pending: number }) => void)[] = []
  // Each request waits until the test calls its entry in `answers`, in the order of the requests:
  // 0 belongs to the first user, 1 to the second.
  vi.spyOn(api, 'get').mockImplementation(() => new Promise((resolve) => answers.push(resolve as never)))
  openModal({ kind: 'leave', communityId: '5' })
  const late = refreshWallet()
  signIn(null)
  signIn('2')
  const own = refreshWallet()
  answers[1]?.({ balance: 20, pending: 2 })
  await own
  // The answer for the first user arrives last and must not replace the balance of 20.
  answers[0]?.({ balance: 999, pending: 0 })
  await late
  expect(useWalletStore.getState()).toEqual({ balance: 20, pending: 2 })
  expect(useModalStore.getState().modal).toBeNull()
})

test('a balance that was read before a newer one came is asked for again, not shown', async () => {
  const answers: ((wallet: { balance: number; pending: number }) => void)[] = []
  vi.spyOn(api, 'get').mockImplementation(() => new Promise((resolve) => answers.push(resolve as never)))
  const reading = refreshWallet()
  // Newer than the reading under way, so the 100 that arrives next is out of date and leads to a
  // second request.
  setWallet({ balance: 70, pending: 0 })
  answers[0]?.({ balance: 100, pending: 0 })
  await vi.waitFor(() => expect(answers).toHaveLength(2))
  expect(useWalletStore.getState().balance).toBe(70)
  answers[1]?.({ balance: 75, pending: 0 })
  // The first call settles only after the repeated request, so whoever awaits it finds 75.
  await reading
  expect(useWalletStore.getState().balance).toBe(75)
})
