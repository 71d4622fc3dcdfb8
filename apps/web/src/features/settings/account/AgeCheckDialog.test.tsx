/*
 * Drives one rendered dialog through a single user session with a stubbed fetch: a filled form
 * without consent, then consent with an invalid identity number, then a corrected number that the
 * server refuses. Each step relies on the values typed before it. The fetch mock shows both that
 * no request went out too early and what the first one contained.
 */
import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeAll, expect, test, vi } from 'vitest'
import { ensureNamespaces } from '../../../core/texts/i18n'
import { AgeCheckDialog } from './AgeCheckDialog'

beforeAll(() => ensureNamespaces(['settings']))

test('nothing is sent without consent or with an impossible number; a refusal names what to correct', async () => {
  const fetch = vi.fn<(url: URL, init: RequestInit) => Promise<Response>>()
  vi.stubGlobal('fetch', fetch)
  const onVerified = vi.fn()
  render(<AgeCheckDialog onVerified={onVerified} onClose={vi.fn()} />)
  const field = (name: string) => screen.findByRole('textbox', { name })
  // The field drops the hyphen and keeps eleven digits, 10000000147, so the form counts as
  // complete although the number is invalid.
  await userEvent.type(await field('T.C. kimlik numarası'), '1000000014-7')
  await userEvent.type(await field('Ad'), 'Deniz')
  await userEvent.type(await field('Soyad'), 'Aydın')
  await userEvent.type(await field('Doğum yılı'), '1996')

  // Opening the notice is no consent; a click on the sentence is.
  const link = screen.getByRole('link', { name: 'KVKK Aydınlatma Metni' })
  // This stops the navigation only; the click still bubbles to the paragraph, whose handler has to
  // ignore it.
  link.addEventListener('click', (event) => event.preventDefault())
  await userEvent.click(link)
  const submit = screen.getByRole<HTMLButtonElement>('button', { name: 'Doğrula' })
  expect(submit.disabled).toBe(true)
  await userEvent.click(screen.getByText(/^Açık rıza: 18/))
  await userEvent.click(submit)
  expect(screen.getByRole('alert').textContent).toBe('T.C. kimlik numarası geçerli değil.')
  expect(fetch).not.toHaveBeenCalled()

  const refusal = { code: 'CONFLICT', message: 'Hayır.', details: { reason: 'BIRTH_YEAR' } }
  fetch.mockResolvedValueOnce(Response.json(refusal, { status: 409 }))
  // Replaces the final 7 with 6, giving 10000000146, which passes the local check.
  await userEvent.type(await field('T.C. kimlik numarası'), '{Backspace}6')
  await userEvent.click(submit)
  expect(await screen.findByText(/^Doğum yılı hesabındaki/)).toBeDefined()
  expect(JSON.parse(String(fetch.mock.calls[0]?.[1].body))).toEqual({
    tcNo: '10000000146',
    firstName: 'Deniz',
    lastName: 'Aydın',
    birthYear: 1996,
    consent: true,
  })
  expect(onVerified).not.toHaveBeenCalled()
})
