/*
 * Tests buying from the click to the answer, with the requests of the api replaced by spies. Most
 * tests open BuyDialog on a route, click to pay and then compare the Idempotency-Key headers that
 * were sent: an equal key repeats an order, a new key places another one. The session, the wallet
 * and the query cache are shared by the whole module, so they are set again before each test. The
 * wallet starts at 100 ZEL, and the default item costs 30, which is why 70 is the balance after
 * one purchase.
 */
import type { ItemBlockReason, MarketItem } from '@kelva/contract/market'
import { act, fireEvent, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeAll, beforeEach, expect, type MockInstance, test, vi } from 'vitest'
import { applySession } from '../../../core/account/session'
import { setWallet, useWalletStore } from '../../../core/economy/wallet'
import { ME, userOf } from '../../../core/realtime/fixtures'
import { ApiError, type ApiErrorDetails, api } from '../../../core/server/api'
import { queryClient } from '../../../core/server/queryClient'
import { ensureNamespaces } from '../../../core/texts/i18n'
import { openApp } from '../../../shell/testApp'
import type { PaymentMethod } from '../api'
import { itemOf, packOf } from '../fixtures'
import { BuyDialog } from './BuyDialog'
import { ItemAction } from './ItemAction'
import { keepUntilAnswered, unansweredKey } from './orderKeys'

/**
 * A request without an answer: the order may exist or not, so the dialog must not treat this as a
 * refusal.
 */
const LOST = new ApiError(0, 'NETWORK', '')
const ORDER = { id: '7', payment: null, deliveries: [] as { viewed: boolean }[] }

let post: MockInstance<typeof api.post>

/**
 * The keys in the order of the requests, so index 0 belongs to the first post.
 */
const keys = () =>
  post.mock.calls.map(([, , options]) => (options as { headers: Record<string, string> }).headers['Idempotency-Key'])
const balance = () => useWalletStore.getState().balance
/**
 * Matches the end of the label only, so it works at any ZEL price.
 */
const pay = () => userEvent.click(screen.getByRole('button', { name: /öde$/ }))

/**
 * The dialog lives on /market and the other route matches everything else. Going to /home
 * therefore unmounts it, and coming back mounts a new one without the old component state.
 */
async function openDialog(item: MarketItem = itemOf(), method: PaymentMethod = 'zel') {
  const onClose = vi.fn()
  const dialog = <BuyDialog item={item} method={method} onClose={onClose} />
  const app = await openApp(
    [
      { path: '/market', element: dialog },
      { path: '*', element: <p /> },
    ],
    '/market',
  )
  await screen.findByRole('dialog')
  return { ...app, onClose }
}

beforeAll(() => ensureNamespaces(['market', 'community']))
beforeEach(() => {
  queryClient.clear()
  applySession({ accessToken: 'token', user: ME })
  // Only events change the balance.
  vi.spyOn(api, 'get').mockRejectedValue(LOST)
  post = vi.spyOn(api, 'post')
  setWallet({ balance: 100, pending: 0 })
})

test('a double click buys once, and the price is subtracted from the balance at once', async () => {
  // The request stays open until the test calls answer, which leaves time for the second click and
  // for Escape.
  let answer = (_: unknown) => {}
  post.mockReturnValue(new Promise((resolve) => (answer = resolve)) as never)
  const { onClose } = await openDialog()
  const button = screen.getByRole('button', { name: '30 ZEL öde' })
  // fireEvent is synchronous, so both clicks come before the answer.
  fireEvent.click(button)
  fireEvent.click(button)
  await userEvent.keyboard('{Escape}')
  expect(onClose).not.toHaveBeenCalled()
  await act(async () => answer(ORDER))
  await screen.findByText('Nane artık senin.')
  expect(post).toHaveBeenCalledTimes(1)
  // 100 - 30 = 70; a second subtraction would give 40.
  expect([balance(), onClose.mock.calls.length]).toEqual([70, 1])
})

test('after a lost answer the same key is sent again, and the price is subtracted once', async () => {
  post.mockRejectedValueOnce(LOST).mockResolvedValue(ORDER as never)
  await openDialog()
  await pay()
  await screen.findByRole('alert')
  // The purchase succeeded, and the platform has reported it.
  act(() => setWallet({ balance: 70, pending: 0 }))
  // The event has already brought the balance to 70. The dialog must not take off the 30 again and
  // promise 40.
  screen.getByText('Sonra bakiyen: 70 ZEL')
  await pay()
  await screen.findByText('Nane artık senin.')
  // Still 70 after the repeated request is answered, because the price is already in the balance.
  expect(balance()).toBe(70)
  expect(new Set(keys()).size).toBe(1)
})

test('people who close the dialog or reload the page after a lost answer get the order that exists', async () => {
  post.mockRejectedValueOnce(LOST).mockResolvedValue(ORDER as never)
  const { address, go } = await openDialog(packOf())
  await pay()
  await screen.findByRole('alert')
  // Leaving discards the dialog, so the key can be found again only if it is kept outside the
  // component.
  await go('/home')
  act(() => setWallet({ balance: 70, pending: 0 }))
  await go('/market')
  await pay()
  await waitFor(() => expect(address()).toBe('/market/orders/7'))
  expect(keys()[1]).toBe(keys()[0])
  expect(balance()).toBe(70)
})

test('an order without an answer is repeated only for the person who sent it', () => {
  // The key is kept for a person, an item and a payment method together. Another account finds
  // nothing, and the first one still finds its key after signing in again.
  keepUntilAnswered('5', 'zel', 'my key')
  applySession({ accessToken: 'token', user: userOf('2') })
  expect(unansweredKey('5', 'zel')).toBeUndefined()
  applySession({ accessToken: 'token', user: ME })
  expect(unansweredKey('5', 'zel')).toBe('my key')
})

test.each([
  ['has failed', { status: 'FAILED' }],
  ['has shown its code', { status: 'FULFILLED', deliveries: [{ viewed: true }] }],
])('an order without an answer that %s since then does not prevent a new one', async (_, over) => {
  // The second click on pay causes two requests: the first repeats the lost key and learns that
  // the old order is over, the next one places order 8 with a new key.
  post
    .mockRejectedValueOnce(LOST)
    .mockResolvedValueOnce({ ...ORDER, ...over } as never)
    .mockResolvedValue({ ...ORDER, id: '8', status: 'ZEL_RESERVED' } as never)
  const { address, go } = await openDialog(packOf())
  await pay()
  await screen.findByRole('alert')
  await go('/home')
  await go('/market')
  await pay()
  await waitFor(() => expect(address()).toBe('/market/orders/8'))
  // Three keys from two clicks, in the order lost, repeated, new.
  const [lost, known, fresh] = keys()
  expect([known === lost, fresh === lost]).toEqual([true, false])
})

test('a full storage makes nobody pay twice, and does not prevent another purchase', async () => {
  // Nothing can be written or read back here, so the key has to survive the change of page in
  // memory.
  vi.stubGlobal('localStorage', {
    getItem: () => null,
    setItem: () => {
      throw new DOMException('', 'QuotaExceededError')
    },
  })
  post.mockRejectedValueOnce(LOST).mockResolvedValue(ORDER as never)
  const { address, go } = await openDialog(packOf())
  await pay()
  await screen.findByRole('alert')
  // The first round repeats the lost order. Its answer settles that key, so the second round has
  // to use a new one.
  for (const _ of ['the same', 'another']) {
    await go('/home')
    await go('/market')
    await pay()
    await waitFor(() => expect(address()).toBe('/market/orders/7'))
  }
  vi.unstubAllGlobals()
  const [lost, same, another] = keys()
  expect([same === lost, another === lost]).toEqual([true, false])
})

test('people who leave before the answer are not led away, and find that order before they pay for another', async () => {
  let answer = (_: unknown) => {}
  post.mockReturnValueOnce(new Promise((resolve) => (answer = resolve)) as never).mockResolvedValue(ORDER as never)
  const leave = vi.spyOn(location, 'assign').mockImplementation(() => {})
  const { address, go } = await openDialog(packOf(), 'try')
  // The consents belong to the open dialog and have to be given again in the next one.
  const confirm = async () => {
    for (const consent of screen.getAllByRole('checkbox')) await userEvent.click(consent)
    await userEvent.click(screen.getByRole('button', { name: /^Ödeme yükümlülüğü doğuran siparişi onayla/ }))
  }
  await confirm()
  await go('/home')
  // The answer carries a payment address, but its dialog is gone, so neither the route nor the
  // location may change.
  await act(async () => answer({ ...ORDER, payment: { url: '/api/v1/payments/secret' } }))
  expect([address(), leave.mock.calls]).toEqual(['/home', []])
  await go('/market')
  await confirm()
  await waitFor(() => expect(address()).toBe('/market/orders/7'))
  expect(keys()[1]).toBe(keys()[0])
})

test('a pending order of another tab is not sent again from a dialog that was already open', async () => {
  post.mockResolvedValue(ORDER as never)
  const { address } = await openDialog(packOf())
  // Stored only after the dialog has opened, so the key has to be looked up at the click and not
  // just on mounting.
  keepUntilAnswered(packOf().id, 'zel', 'sent by the other tab')
  act(() => setWallet({ balance: 70, pending: 0 }))
  await pay()
  await waitFor(() => expect(address()).toBe('/market/orders/7'))
  // One request with the key of the other tab, and no second subtraction from 70.
  expect([keys(), balance()]).toEqual([['sent by the other tab'], 70])
})

test('nor is an order sent again that another tab has placed since a refusal', async () => {
  post.mockRejectedValueOnce(new ApiError(409, 'MARKET_BLOCKED', '', { reason: 'balance' }))
  post.mockResolvedValue(ORDER as never)
  const { address } = await openDialog(packOf())
  await pay()
  await screen.findByRole('alert')
  // The dialog already has a key from its refused attempt. The stored one must win over it.
  keepUntilAnswered(packOf().id, 'zel', 'sent by the other tab')
  await pay()
  await waitFor(() => expect(address()).toBe('/market/orders/7'))
  expect(keys()[1]).toBe('sent by the other tab')
})

test('a refusal says how much is missing, and the next dialog places another order', async () => {
  const refuse = (details: ApiErrorDetails) =>
    post.mockRejectedValueOnce(new ApiError(409, 'MARKET_BLOCKED', '', details))
  // Two refusals are queued, one for each of the next two clicks. The second names no amount, so
  // the text appears without a number.
  refuse({ reason: 'balance', missing: 1150 })
  refuse({ reason: 'balance' })
  const { go } = await openDialog()
  await pay()
  await screen.findByText('1.150 ZEL eksik')
  act(() => setWallet({ balance: 5, pending: 0 }))
  // With 5 ZEL and a price of 30 nothing would be left to announce.
  expect(screen.queryByText(/^Sonra bakiyen/)).toBeNull()
  await pay()
  await screen.findByText('ZEL eksik')
  await go('/home')
  await go('/market')
  post.mockResolvedValue(ORDER as never)
  await pay()
  await screen.findByText('Nane artık senin.')
  const [first, second, third] = keys()
  // A refused key is used again within the same dialog, but not by the next one.
  expect(second).toBe(first)
  expect(third).not.toBe(first)
})

test('a price that rises while the dialog is open is shown before it is paid', async () => {
  // The dialog opens with an item at 30, and the catalog then corrects it to 40. Later changes of
  // this variable reach the dialog through the next reading of the catalog.
  let priceZel = 40
  vi.spyOn(api, 'get').mockImplementation(async (path) => {
    if (path !== '/market/catalog') throw LOST
    return { items: [itemOf({ priceZel })], next: null }
  })
  await openDialog()
  await screen.findByRole('button', { name: '40 ZEL öde' })
  // From here the clock moves only by hand, so both clicks of the double click fall into the same
  // moment.
  let now = Date.now() + 1000
  vi.spyOn(Date, 'now').mockImplementation(() => now)
  priceZel = 70
  await pay()
  await screen.findByText(/^Fiyat bu arada değişti/)
  // The second click of a double click on the old price.
  await userEvent.click(screen.getByRole('button', { name: '70 ZEL öde' }))
  expect(post).not.toHaveBeenCalled()
  // A second later the same button counts as a deliberate click on the new price.
  now += 1000
  // It can still rise before the order arrives.
  post.mockResolvedValue({ ...ORDER, totalZel: 90 } as never)
  await userEvent.click(screen.getByRole('button', { name: '70 ZEL öde' }))
  await screen.findByText('Fiyat değişmişti: bu sipariş için 90 ZEL ödedin.')
  // The total of the order counts, not the price shown: 100 - 90 = 10.
  expect(balance()).toBe(10)
})

test('a new person is led to the settings that they can complete themselves', async () => {
  // The email reason has an entry in the account settings and becomes a link, even though its part
  // of the address is empty. The age reason has none and stays a disabled button.
  const blocked = (reason: ItemBlockReason) => <ItemAction item={itemOf({ blocked: { reason } })} onBuy={() => {}} />
  await openApp(
    <>
      {blocked('email')}
      {blocked('age')}
    </>,
  )
  expect(screen.getByRole('link', { name: 'E-postanı doğrula' }).getAttribute('href')).toBe('/settings/account')
  expect(screen.getByRole('button', { name: 'Yaş sınırı var' })).toHaveProperty('disabled', true)
})

test('the payment page opens at once after both consents; on return the order is shown', async () => {
  // None of the page's later requests is answered.
  vi.spyOn(api, 'get').mockImplementation((path) =>
    path === '/market/catalog' ? Promise.reject(LOST) : new Promise(() => {}),
  )
  post.mockResolvedValue({ id: '7', payment: { url: '/api/v1/payments/secret' } } as never)
  const leave = vi.spyOn(location, 'assign').mockImplementation(() => {})
  const { address } = await openDialog(packOf(), 'try')
  const confirm = screen.getByRole('button', { name: /^Ödeme yükümlülüğü doğuran siparişi onayla/ })
  for (const consent of screen.getAllByRole('checkbox')) {
    // Checked before each click, so one consent alone is not enough.
    expect(confirm).toHaveProperty('disabled', true)
    // A click on the sentence beside the box toggles it.
    await userEvent.click(consent.parentElement!.querySelector('p')!)
  }
  await userEvent.click(confirm)
  await waitFor(() => expect(leave).toHaveBeenCalledExactlyOnceWith(`${location.origin}/api/v1/payments/secret`))
  // Paying in lira leaves the ZEL balance at 100.
  expect([address(), balance()]).toEqual(['/market', 100])
  expect(confirm).toHaveProperty('disabled', true)

  // Imitates the return through the browser's back button to a page kept in memory. The plain
  // Event constructor does not set persisted, so it is added afterwards.
  window.dispatchEvent(Object.assign(new Event('pageshow'), { persisted: true }))
  await waitFor(() => expect(address()).toBe('/market/orders/7'))
})
