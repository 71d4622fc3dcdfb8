/*
 * Tests the order page with the calls to the server replaced by spies, so that the dialog, the
 * query cache and the polling work together as they do for a buyer. orderOf builds the server's
 * answer, openOrder opens the page at its address, and reveal goes through the password step. The
 * spies have to be in place before openOrder, because the page reads its order as soon as it
 * appears. The last test calls orderExplanation directly.
 */
import type { MarketOrder } from '@kelva/contract/market'
import { act, screen, waitFor, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { applySession } from '../../../core/account/session'
import { ME, readyOf } from '../../../core/realtime/fixtures'
import { useGatewayStore } from '../../../core/realtime/store'
import { ApiError, api } from '../../../core/server/api'
import { queryClient } from '../../../core/server/queryClient'
import { ensureNamespaces } from '../../../core/texts/i18n'
import { openApp } from '../../../shell/testApp'
import { marketKeys } from '../api'
import { MarketOrderPage } from './MarketOrderPage'
import { orderExplanation } from './orderStatus'

const CODE = 'TEST-AAAA-1111'

/**
 * A paid lira order with two codes that nobody has viewed. The given fields replace whole values,
 * so an empty deliveries list removes both codes.
 */
const orderOf = (fields: Partial<MarketOrder> = {}): MarketOrder => ({
  id: '7',
  status: 'FULFILLED',
  items: [{ item: { name: { tr: 'Küçük paket', en: 'Small pack' } } }],
  totalTryKurus: 12_990,
  totalZel: null,
  paymentMethod: 'TRY',
  payment: null,
  failureReason: null,
  invoiceStatus: 'ISSUED',
  deliveries: [
    { id: '71', viewed: false },
    { id: '72', viewed: false },
  ],
  termsVersion: '2026-10-23',
  createdAt: '2026-12-01T10:00:00.000Z',
  ...fields,
})

const openOrder = (id = '7') =>
  openApp([{ path: '/market/orders/:id', element: <MarketOrderPage /> }], `/market/orders/${id}`)
/**
 * Reads the order again at once instead of waiting for a poll. The promise also resolves when the
 * request fails, so a test can check the page right after it.
 */
const readAgain = () => act(() => queryClient.invalidateQueries({ queryKey: marketKeys.all }))

/**
 * Enter submits the form only if nothing else is missing; with two-step sign-in the dialog stays
 * open and waits for the code.
 */
async function reveal(password = 'parola') {
  await userEvent.click(screen.getByRole('button', { name: 'Kodu göster' }))
  const dialog = await screen.findByRole('dialog')
  await userEvent.type(within(dialog).getByLabelText('Şifre'), `${password}{Enter}`)
}

beforeAll(() => ensureNamespaces(['market', 'community']))
beforeEach(() => {
  queryClient.clear()
  // Failed reads are still repeated as often as the app wants, but without the pauses that would
  // slow the tests down. The spread keeps the other defaults, which setDefaultOptions would
  // otherwise drop.
  queryClient.setDefaultOptions({ queries: { ...queryClient.getDefaultOptions().queries, retryDelay: 0 } })
  applySession({ accessToken: 'token', user: ME })
  useGatewayStore.getState().apply('READY', readyOf())
})

test('people with two-step sign-in also enter its code before bought codes are shown', async () => {
  const twoSteps = { ...ME, twoFactorEnabled: true }
  useGatewayStore.getState().apply('READY', { ...readyOf(), user: twoSteps })
  vi.spyOn(api, 'get').mockResolvedValue(orderOf())
  const post = vi.spyOn(api, 'post').mockResolvedValue({ codes: [{ id: '71', code: CODE }] })
  await openOrder()
  await screen.findAllByText('Henüz görüntülenmedi')
  await reveal()
  // The password alone must not be sent while the two-step code is empty.
  expect(post).not.toHaveBeenCalled()
  const dialog = screen.getByRole('dialog')
  await userEvent.type(within(dialog).getByLabelText('İki adımlı doğrulama kodu'), '123456')
  await userEvent.click(within(dialog).getByRole('button', { name: 'Kodu göster' }))
  await screen.findByText(CODE)
  expect(post).toHaveBeenCalledExactlyOnceWith('/market/orders/7/reveal', { password: 'parola', code: '123456' })
})

test('codes that were shown stay through every failed request, and are stored nowhere else', async () => {
  const get = vi.spyOn(api, 'get').mockResolvedValue(orderOf())
  const post = vi.spyOn(api, 'post').mockResolvedValue({
    codes: [
      { id: '71', code: CODE },
      { id: '72', code: 'TEST-BBBB-2222' },
    ],
  })
  const { address, go } = await openOrder()
  expect(await screen.findAllByText('Henüz görüntülenmedi')).toHaveLength(2)
  await reveal()
  await screen.findByText(CODE)
  expect(post).toHaveBeenCalledExactlyOnceWith('/market/orders/7/reveal', { password: 'parola' })
  expect(screen.getAllByRole('button', { name: 'Kopyala' })).toHaveLength(2)

  // The 404 is the critical case: without revealed codes it would replace the order with the
  // not-found text. The other two leave the last order on the page in any case.
  for (const failure of [
    new ApiError(0, 'NETWORK', ''),
    new ApiError(500, 'BROKEN', ''),
    new ApiError(404, 'GONE', ''),
  ]) {
    get.mockRejectedValue(failure)
    await readAgain()
    // Throws if the code has left the page, so it needs no expect around it.
    screen.getByText(CODE)
  }

  // Gathers the places where a secret could outlive the page: the states of queries and mutations,
  // the gateway store, both web storages and the address. Caching the answer of the reveal request
  // would make this fail.
  const cached = JSON.stringify([
    queryClient
      .getQueryCache()
      .getAll()
      .map((query) => query.state),
    queryClient
      .getMutationCache()
      .getAll()
      .map((mutation) => mutation.state),
    useGatewayStore.getState(),
    { ...localStorage, ...sessionStorage },
    address(),
  ])
  expect(cached).not.toContain(CODE)
  expect(cached).not.toContain('parola')

  // Ends the failures of the loop above and answers by address, so each page gets the order it
  // asked for.
  get.mockImplementation(async (path) => orderOf({ id: path.endsWith('8') ? '8' : '7' }))
  // Both addresses share one route, so React would keep the state of the page between them. The
  // key built from the user and the order's id forces a fresh one, and coming back to order 7 has
  // to start masked again.
  await go('/market/orders/8')
  await screen.findByRole('button', { name: 'Kodu göster' })
  await go('/market/orders/7')
  await screen.findByRole('button', { name: 'Kodu göster' })
  expect(screen.queryByText(CODE)).toBeNull()
})

test('an order stays on the screen while it cannot be read, and disappears when it does not exist', async () => {
  const get = vi.spyOn(api, 'get').mockResolvedValue(orderOf())
  await openOrder()
  await screen.findByRole('heading', { name: 'Küçük paket' })
  // A failed read keeps the last order in the query cache, and the page goes on showing it.
  get.mockRejectedValue(new ApiError(500, 'BROKEN', ''))
  await readAgain()
  screen.getByRole('heading', { name: 'Küçük paket' })
  // No codes have been revealed here, so this 404 does count as a missing order, unlike the one in
  // the test before.
  get.mockRejectedValue(new ApiError(404, 'UNKNOWN_ORDER', ''))
  await readAgain()
  await screen.findByText('Sipariş bulunamadı')
})

test('a refused proof keeps the typed text, and two-step sign-in asks for both', async () => {
  act(() => useGatewayStore.getState().apply('USER_UPDATE', { ...ME, twoFactorEnabled: true }))
  vi.spyOn(api, 'get').mockResolvedValue(orderOf())
  const post = vi.spyOn(api, 'post').mockRejectedValue(new ApiError(403, 'REAUTH_REQUIRED', 'Şifre hatalı.'))
  await openOrder()
  await screen.findByRole('heading', { name: 'Küçük paket' })
  await reveal('yanlış')
  const dialog = within(screen.getByRole('dialog'))
  // Blanks alone must not enable the button. The dialog only compares the code with an empty
  // string, so this relies on the input not passing the blanks on.
  await userEvent.type(dialog.getByLabelText('İki adımlı doğrulama kodu'), '  ')
  const confirm = dialog.getByRole<HTMLButtonElement>('button', { name: 'Kodu göster' })
  expect(confirm.disabled).toBe(true)
  await userEvent.type(dialog.getByLabelText('İki adımlı doğrulama kodu'), '123456')
  await userEvent.click(confirm)
  expect((await dialog.findByRole('alert')).textContent).toBe('Şifre hatalı.')
  // The request was rejected before the dialog could close, so the buyer can correct the password
  // instead of typing it again.
  expect(dialog.getByLabelText<HTMLInputElement>('Şifre').value).toBe('yanlış')
  expect(post).toHaveBeenCalledTimes(1)
})

test('the page follows the order until it is final', async () => {
  // The fake clock also moves along with real time; otherwise the find and wait helpers would hang
  // until the test advanced it.
  vi.useFakeTimers({ shouldAdvanceTime: true })
  const waiting = orderOf({ status: 'PAYMENT_PENDING', deliveries: [], payment: { url: 'https://pay.test/1' } })
  const get = vi.spyOn(api, 'get').mockResolvedValue(waiting)
  await openOrder()
  expect((await screen.findByRole('link', { name: 'Ödemeye dön' })).getAttribute('href')).toBe('https://pay.test/1')
  get.mockResolvedValue(orderOf())
  // Long enough for one poll, which picks up the fulfilled order.
  await act(() => vi.advanceTimersByTimeAsync(2000))
  await waitFor(() => screen.getByText('Kodun hazır.'))
  expect(screen.queryByRole('link', { name: 'Ödemeye dön' })).toBeNull()
  // Forgets the calls so far, so that ten quiet seconds prove that polling ended with the final
  // status.
  get.mockClear()
  await act(() => vi.advanceTimersByTimeAsync(10_000))
  expect(get).not.toHaveBeenCalled()
  vi.useRealTimers()
})

// A reason is cut at its first semicolon: "provider-timeout;42 s" gives the code
// "provider-timeout", while ";42 s" gives an empty code and therefore no second sentence.
test.each([
  ['FULFILLED', null, ['order.explain.FULFILLED']],
  ['FAILED', 'provider-timeout;42 s', ['order.explain.FAILED', 'order.failure.provider-timeout']],
  ['FAILED', ';42 s', ['order.explain.FAILED']],
] as const)('%s with the reason %s is explained', (status, failureReason, keys) => {
  expect(orderExplanation({ status, failureReason })).toEqual(keys)
})
