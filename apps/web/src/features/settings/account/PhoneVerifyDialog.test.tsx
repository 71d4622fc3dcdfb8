/*
 * Tests the code step of the phone dialog with a stubbed fetch, starting from a code that was sent
 * already. The first test leads one dialog through a wrong code, a lost answer, a final refusal
 * and an unsuitable number; the second covers a lost answer behind which the verification had
 * succeeded. Replies are queued, so their order must match the order of the requests.
 */
import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeAll, expect, test, vi } from 'vitest'
import { ensureNamespaces } from '../../../core/texts/i18n'
import type { PhoneStatus } from './api'
import { PhoneVerifyDialog } from './PhoneVerifyDialog'

beforeAll(() => ensureNamespaces(['settings']))

const NONE: PhoneStatus = { available: true, verified: false, hint: null, verifiedAt: null, pending: null }
const SENT: PhoneStatus = { ...NONE, pending: { hint: '67' } }

/**
 * Without attemptsLeft the value is undefined, and JSON leaves the property out.
 */
const refusal = (reason: string, attemptsLeft?: number) =>
  Response.json({ code: 'CONFLICT', message: 'Hayır.', details: { reason, attemptsLeft } }, { status: 409 })

test('a wrong code can be tried again; an expired one leads back to the number and says why', async () => {
  const fetch = vi.fn<(url: URL, init: RequestInit) => Promise<Response>>()
  vi.stubGlobal('fetch', fetch)
  const onStatus = vi.fn()
  const onVerified = vi.fn()
  render(<PhoneVerifyDialog status={SENT} onStatus={onStatus} onVerified={onVerified} onClose={vi.fn()} />)

  // A code has been sent already, so the number is not requested again.
  const code = await screen.findByRole('textbox', { name: 'Doğrulama kodu', description: /^•• 67 ile biten/ })
  // Filtering leaves 12345, one digit short of a complete code; the 6 typed below completes it.
  await userEvent.type(code, '12a34 5')
  expect(screen.getByRole<HTMLButtonElement>('button', { name: 'Doğrula' }).disabled).toBe(true)
  fetch.mockResolvedValueOnce(refusal('WRONG_CODE', 2))
  await userEvent.type(code, '6{Enter}')
  expect((await screen.findByRole('alert')).textContent).toBe('Kod yanlış. 2 deneme hakkın kaldı.')

  // The answer was lost, and nothing was verified.
  fetch.mockRejectedValueOnce(new TypeError('Failed to fetch'))
  await userEvent.type(code, '{Enter}')
  await screen.findByText(/^Sunucuya ulaşılamıyor/)
  // One press uses both replies: the status shows nothing verified, so the code is sent again and
  // refused for good.
  fetch.mockResolvedValueOnce(Response.json(SENT)).mockResolvedValueOnce(refusal('TOO_MANY'))
  await userEvent.type(code, '{Enter}')
  const phone = await screen.findByRole('textbox', { name: 'Telefon numarası' })
  expect(screen.getByRole('alert').textContent).toBe('Çok fazla hatalı deneme. Yeni bir kod iste.')
  expect(onStatus).toHaveBeenLastCalledWith(NONE)

  // Forgets the earlier calls, so the check below covers only the number typed next.
  fetch.mockClear()
  // This text is enough to enable the button, but it is not a mobile number, so the dialog sets an
  // error without a request.
  await userEvent.type(phone, '0212 123 45 67{Enter}')
  expect(screen.getByRole('alert').textContent).toMatch(/^Türkiye’deki bir cep telefonu/)
  expect(fetch).not.toHaveBeenCalled()
  expect(onVerified).not.toHaveBeenCalled()
})

test('a code whose answer was lost has verified the number all the same', async () => {
  const verified: PhoneStatus = { ...NONE, verified: true, hint: '67' }
  const fetch = vi.fn<(url: URL, init: RequestInit) => Promise<Response>>()
  fetch.mockRejectedValueOnce(new TypeError('Failed to fetch')).mockResolvedValueOnce(Response.json(verified))
  vi.stubGlobal('fetch', fetch)
  const onVerified = vi.fn()
  render(<PhoneVerifyDialog status={SENT} onStatus={vi.fn()} onVerified={onVerified} onClose={vi.fn()} />)
  await userEvent.type(await screen.findByRole('textbox', { name: 'Doğrulama kodu' }), '123456{Enter}')
  await screen.findByRole('alert')
  // The code is still in the field, so this press submits it again, and the dialog looks up the
  // status first.
  await userEvent.click(screen.getByRole('button', { name: 'Doğrula' }))
  await vi.waitFor(() => expect(onVerified).toHaveBeenCalledWith(verified))
  // The single POST proves that the code was not sent a second time.
  expect(fetch.mock.calls.map(([, { method }]) => method)).toEqual(['POST', 'GET'])
})
