/*
 * Runs the whole integrations page against a stubbed `fetch`, from the list to the request that a
 * dialog sends. One test checks which buttons are enabled for each state, the other follows a
 * credential from typing to the request body. The helpers find cards by the provider's translated
 * name, so the texts must be loaded first.
 */
import type { StaffIntegration } from '@kelva/contract/staff/integrations'
import { ToastProvider } from '@kelva/ui'
import { QueryClient, QueryClientProvider } from '@tanstack/react-query'
import { render, screen, waitFor, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeAll, expect, test, vi } from 'vitest'
import { ensureNamespaces } from '../../../core/texts/i18n'
import { SudoProvider } from '../kit'
import { IntegrationsPage } from './IntegrationsPage'

/**
 * Starts from an inactive, incomplete payment provider without fields, so each test names only
 * what differs.
 */
const integration = (fields: Partial<StaffIntegration>): StaffIntegration => ({
  ...{ provider: 'paytr', kind: 'PAYMENT', active: false, live: false, complete: false, fields: [] },
  ...fields,
})

beforeAll(() => ensureNamespaces(['staff', 'communitySettings']))

/**
 * Every GET returns the given integrations, and any other method gets an empty object. The list
 * therefore stays the same after a write, and tests must look at `writes()` to see what was sent.
 */
async function open(...integrations: StaffIntegration[]) {
  const fetch = vi.fn(async (_url: URL, { method }: RequestInit) =>
    Response.json(method === 'GET' ? { realCalls: true, integrations } : {}),
  )
  vi.stubGlobal('fetch', fetch)
  render(
    <QueryClientProvider client={new QueryClient()}>
      <ToastProvider>
        <SudoProvider>
          <IntegrationsPage />
        </SudoProvider>
      </ToastProvider>
    </QueryClientProvider>,
  )
  // The cards are regions that appear only after the query has answered; without this wait the
  // lookups would run too early.
  await screen.findAllByRole('region')
  return { writes: () => fetch.mock.calls.filter(([, { method }]) => method !== 'GET') }
}

const card = (name: string) => within(screen.getByRole('region', { name }))
/**
 * Gives pairs of text and enabled state in page order, so a missing, extra or moved button fails
 * the comparison too.
 */
const buttons = (name: string) =>
  card(name)
    .getAllByRole<HTMLButtonElement>('button')
    .map(({ textContent, disabled }) => [textContent, !disabled])

test('an incomplete provider cannot be turned on; any can be turned off or returned to test', async () => {
  await open(
    integration({}),
    integration({ provider: 'iyzico', active: true, live: true }),
    integration({ provider: 'nvi', kind: 'IDENTITY', complete: true }),
  )
  expect(buttons('PayTR')).toEqual([
    ['Etkinleştir', false],
    ['Canlıya al', false],
  ])
  // This one is incomplete as well, but both of its switches are on, so both may be turned off.
  expect(buttons('iyzico')).toEqual([
    ['Kapat', true],
    ['Teste al', true],
  ])
  expect(buttons('NVİ kimlik doğrulama')).toEqual([['Etkinleştir', true]])
})

test('a credential is sent without the spaces around it, and only with a reason', async () => {
  const field = { name: 'merchantKey', secret: true, set: true, setAt: '2026-12-01T10:00:00.000Z' }
  const { writes } = await open(integration({ fields: [field] }))
  // 10:00 UTC is shown as 13:00, so the expected text assumes a zone three hours ahead. The dash
  // stands for the absent `setBy`.
  expect(card('PayTR').getByText('Ayarlandı · 1 Aralık 2026 13:00 · —')).toBeDefined()
  await userEvent.click(card('PayTR').getByRole('button', { name: 'Değiştir' }))
  const value = await screen.findByLabelText<HTMLInputElement>('Mağaza parolası (merchant_key)')
  expect([value.type, value.value]).toEqual(['password', ''])
  // The reason is filled in first, so that the blank value alone can be what disables the button
  // below.
  await userEvent.type(screen.getByRole('textbox', { name: /Gerekçe/ }), 'Yenilendi')
  await userEvent.type(value, '  ')
  expect(screen.getByRole<HTMLButtonElement>('button', { name: 'Kaydet' }).disabled).toBe(true)
  // Adds to the two spaces already typed, which makes "  abc " before Enter submits the dialog.
  await userEvent.type(value, 'abc {Enter}')
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  const [[url, { body }]] = writes() as [[URL, RequestInit]]
  expect(url.pathname).toBe('/api/v1/staff/integrations/paytr/credentials')
  expect(JSON.parse(String(body))).toEqual({ values: { merchantKey: 'abc' }, reason: 'Yenilendi' })
})
