import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeAll, expect, test, vi } from 'vitest'
import { ensureNamespaces } from '../../../core/texts/i18n'
import type { PhoneStatus } from './api'
import { PhoneVerifyDialog } from './PhoneVerifyDialog'

beforeAll(() => ensureNamespaces(['settings']))

const NONE: PhoneStatus = { available: true, verified: false, hint: null, verifiedAt: null, pending: null }
const SENT: PhoneStatus = { ...NONE, pending: { hint: '67' } }

const refusal = (reason: string, attemptsLeft?: number) =>
  Response.json({ code: 'CONFLICT', message: 'Hayır.', details: { reason, attemptsLeft } }, { status: 409 })

test('a wrong code can be tried again; a code that is over leads back to the number and says why', async () => {
  const fetch = vi.fn<(url: URL, init: RequestInit) => Promise<Response>>()
  vi.stubGlobal('fetch', fetch)
  const onStatus = vi.fn()
  render(<PhoneVerifyDialog status={SENT} onStatus={onStatus} onVerified={vi.fn()} onClose={vi.fn()} />)

  // A code is on its way already, so the number is not asked for again.
  const code = await screen.findByRole('textbox', { name: 'Doğrulama kodu', description: /^•• 67 ile biten/ })
  await userEvent.type(code, '12a34 5')
  expect(screen.getByRole<HTMLButtonElement>('button', { name: 'Doğrula' }).disabled).toBe(true)
  fetch.mockResolvedValueOnce(refusal('WRONG_CODE', 2))
  await userEvent.type(code, '6{Enter}')
  expect((await screen.findByRole('alert')).textContent).toBe('Kod yanlış. 2 deneme hakkın kaldı.')

  fetch.mockResolvedValueOnce(refusal('TOO_MANY'))
  await userEvent.type(code, '{Enter}')
  const phone = await screen.findByRole('textbox', { name: 'Telefon numarası' })
  expect(screen.getByRole('alert').textContent).toBe('Çok fazla hatalı deneme. Yeni bir kod iste.')
  expect(onStatus).toHaveBeenLastCalledWith(NONE)

  fetch.mockClear()
  await userEvent.type(phone, '0212 123 45 67{Enter}')
  expect(screen.getByRole('alert').textContent).toMatch(/^Türkiye’deki bir cep telefonu/)
  expect(fetch).not.toHaveBeenCalled()
})
