/** The screens that links from mails and QR codes lead to. */

import type { User } from '@kelva/contract/records'
import { screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeEach, expect, test, vi } from 'vitest'
import { applySession, useSessionStore } from '../core/account/session'
import { ApiError, api } from '../core/server/api'
import { QrPage } from './QrPage'
import { ResetPage } from './ResetPage'
import { openScreen } from './testScreen'
import { VerifyDevicePage } from './VerifyDevicePage'
import { VerifyEmailPage } from './VerifyEmailPage'

/**
 * The cast lets the tests give just the fields they need. The address starts out unverified, so a
 * later true can only come from the screen under test.
 */
const me = { id: '1', displayName: 'Ada', emailVerified: false } as User
/**
 * Puts the account with id 1 into the session store. Call it before openScreen when the test needs
 * somebody signed in; the tests that skip it run signed out.
 */
const signIn = () => applySession({ accessToken: 'a', user: me })

// The store is shared by the whole module, so an account left by one test would still be signed in
// during the next.
beforeEach(() => useSessionStore.getState().clear(false))

// Each row gives the query, the user the server answers with, the endpoint expected and the text
// shown. The change=1 in the query is what selects the confirm-email-change endpoint. In the last
// row the server answers with id 2 while id 1 is signed in.
test.each([
  ['an own address', '?token=t', { ...me, emailVerified: true }, '/auth/verify-email', 'E-posta adresin doğrulandı.'],
  ['a changed address', '?token=t&change=1', me, '/auth/confirm-email-change', 'E-posta adresin güncellendi.'],
  ['another account’s address', '?token=t', { ...me, id: '2' }, '/auth/verify-email', 'E-posta adresin doğrulandı.'],
])('a link proves %s once somebody presses', async (_, query, user, path, text) => {
  signIn()
  const post = vi.spyOn(api, 'post').mockResolvedValue({ user })
  await openScreen(<VerifyEmailPage />, `/verify-email${query}`)
  // Opening the link must send nothing by itself. The token goes out only with the press below.
  expect(post).not.toHaveBeenCalled()
  await userEvent.click(screen.getByRole('button', { name: /^(E-posta adresimi doğrula|Yeni adresi onayla)$/ }))
  expect(await screen.findByText(text)).toBeTruthy()
  expect(post.mock.calls.map(([called]) => called)).toEqual([path])
  expect(useSessionStore.getState().me?.id).toBe('1')
  // Row one gives id 1 and verified, so true. Row two gives id 1 but not verified, so false. Row
  // three is verified but for id 2, so the signed-in account must stay false.
  expect(useSessionStore.getState().me?.emailVerified).toBe(user.id === '1' && user.emailVerified)
})

test('a used link is no failure if its address is confirmed, and can be pressed again without a network', async () => {
  signIn()
  const used = new ApiError(400, 'INVALID_TOKEN', 'Bu bağlantı geçersiz.')
  // The first press meets the network error and every later one the used token, so the order of
  // the two rejections below matters.
  vi.spyOn(api, 'post')
    .mockRejectedValueOnce(new ApiError(0, 'NETWORK', ''))
    .mockRejectedValue(used)
  // The token is refused, but the account read here is already verified, which is what turns the
  // refusal into good news.
  vi.spyOn(api, 'get').mockResolvedValue({ ...me, emailVerified: true })
  await openScreen(<VerifyEmailPage />, '/verify-email?token=t')
  // Looks the button up anew for each press, which also proves that it is still there after the
  // network error.
  const press = () => userEvent.click(screen.getByRole('button', { name: 'E-posta adresimi doğrula' }))
  await press()
  await screen.findByText(/^Sunucuya ulaşılamıyor/)
  await press()
  expect(await screen.findByText('Hesabının e-posta adresi zaten doğrulanmış.')).toBeTruthy()
  expect(useSessionStore.getState().me?.emailVerified).toBe(true)
})

test('a new password is stored after it was typed twice alike, and ends the session here too', async () => {
  signIn()
  const post = vi.spyOn(api, 'post').mockResolvedValue(undefined)
  await openScreen(<ResetPage />, '/reset?token=t')
  await userEvent.type(screen.getByLabelText('Yeni şifre'), 'kedi1234')
  // The repetition is one character short, kedi123 against kedi1234, and Enter submits it, so the
  // mismatch must stop the form before any request.
  await userEvent.type(screen.getByLabelText('Yeni şifre (tekrar)'), 'kedi123{Enter}')
  await screen.findByText('Şifreler eşleşmiyor.')
  expect(post).not.toHaveBeenCalled()
  // Types into whatever has the focus, here still the repeat field. The added 4 makes it kedi1234,
  // and Enter submits again.
  await userEvent.keyboard('4{Enter}')
  await screen.findByRole('link', { name: 'Giriş yap' })
  // Compares the path and body alone, so further arguments to post do not matter. One entry in the
  // list also proves that the mismatched attempt sent nothing.
  expect(post.mock.calls.map(([path, body]) => [path, body])).toEqual([
    ['/auth/reset', { token: 't', password: 'kedi1234' }],
  ])
  expect(useSessionStore.getState().me).toBeNull()
})

test('a device that finished first is news, not an error', async () => {
  // The answers are used up in order: the first press approves the device and learns that it is
  // away, the second is refused with 409 because the device has signed in meanwhile.
  const post = vi
    .spyOn(api, 'post')
    .mockResolvedValueOnce({ deviceName: 'Pixel', platform: 'android', deviceStatus: 'away' })
    .mockRejectedValueOnce(new ApiError(409, 'DEVICE_SIGNED_IN', ''))
  await openScreen(<VerifyDevicePage />, '/verify-device?token=t')
  expect(post).not.toHaveBeenCalled()
  await userEvent.click(screen.getByRole('button', { name: 'Girişi onayla' }))
  expect(await screen.findByText(/Pixel \(Android uygulaması\)/)).toBeTruthy()
  await userEvent.click(screen.getByRole('button', { name: 'Bu tarayıcıda giriş yap' }))
  expect(await screen.findByText(/cihazında tamamlandı/)).toBeTruthy()
  // Once the device has finished there is nothing left to sign in to here, so the button has to go
  // along with the error.
  expect(screen.queryByRole('button', { name: 'Bu tarayıcıda giriş yap' })).toBeNull()
  expect(post).toHaveBeenCalledTimes(2)
})

test('an expired QR code is replaced by a new one, each requested once', async () => {
  let codes = 0
  // Holds the resolver of the latest pending request, so the test decides when a poll is answered.
  // Until the first poll it does nothing.
  let answer: (value: object) => void = () => {}
  // Creating a code answers at once with a numbered id, id-1 and then id-2. Any other path is
  // taken for a poll and stays open until answer is called.
  const post = vi.spyOn(api, 'post').mockImplementation(async (path) => {
    if (path === '/auth/qr/create') {
      codes += 1
      return { qrId: `id-${codes}`, pollSecret: 's', url: `https://kelva.test/qr?id=${codes}` }
    }
    return new Promise((resolve) => {
      answer = resolve
    })
  })
  const { address } = await openScreen(<QrPage />, '/qr')
  expect(await screen.findByRole('img', { name: 'https://kelva.test/qr?id=1' })).toBeTruthy()
  expect(post.mock.calls[0]?.[1]).toEqual({ platform: 'desktop-win' })
  // Ends the poll of the first code. The second code must start a poll of its own, which puts a
  // fresh resolver into answer for the session below.
  answer({ status: 'expired' })
  await userEvent.click(await screen.findByRole('button', { name: 'Yeni kod oluştur' }))
  expect(await screen.findByRole('img', { name: 'https://kelva.test/qr?id=2' })).toBeTruthy()
  answer({ kind: 'session', accessToken: 'a', user: me })
  await waitFor(() => expect(address()).toBe('/home'))
  expect(useSessionStore.getState().me).toEqual(me)
  // One code for the opening and one for the button. An effect that asked twice would push the
  // count above 2.
  expect(codes).toBe(2)
})

test('people who scan the code signed out come back to it after signing in', async () => {
  const { address } = await openScreen(<QrPage />, '/qr?id=abc12345')
  // Nobody is signed in here. Encoding turns the address into %2Fqr%3Fid%3Dabc12345, so its own
  // question mark and id stay inside next instead of becoming part of the login address.
  expect(address()).toBe(`/login?next=${encodeURIComponent('/qr?id=abc12345')}`)
})
