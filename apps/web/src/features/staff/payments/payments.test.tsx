import { ToastProvider } from '@kelva/ui'
import { QueryClient, QueryClientProvider } from '@tanstack/react-query'
import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeAll, expect, test, vi } from 'vitest'
import { api } from '../../../core/server/api'
import { ensureNamespaces } from '../../../core/texts/i18n'
import { SudoProvider } from '../kit'
import { PaymentExportDialog } from './PaymentExportDialog'

beforeAll(() => ensureNamespaces(['staff']))

test.each([
  ['is saved', () => 'blob:1', { rows: 2, truncated: false }, '2 ödeme indirildi'],
  ['holds no more than it can', () => 'blob:1', { rows: 5000, truncated: true }, /^İlk 5000 ödeme indirildi/],
  [
    'that the browser cannot save is none',
    undefined,
    { rows: 2, truncated: false },
    'İşlem tamamlanamadı. Tekrar dene.',
  ],
])('a file of payments %s', async (_, createObjectURL, counts, told) => {
  vi.stubGlobal('URL', Object.assign(class extends URL {}, { createObjectURL, revokeObjectURL: () => {} }))
  vi.spyOn(HTMLAnchorElement.prototype, 'click').mockReturnValue()
  const post = vi.spyOn(api, 'post').mockResolvedValue({ csv: 'order', filename: 'odemeler.csv', ...counts })
  render(
    <QueryClientProvider client={new QueryClient()}>
      <ToastProvider>
        <SudoProvider>
          <PaymentExportDialog filters={{ status: 'PAID' }} onClose={() => {}} />
        </SudoProvider>
      </ToastProvider>
    </QueryClientProvider>,
  )
  await userEvent.type(await screen.findByRole('textbox'), 'Muhasebe')
  await userEvent.click(screen.getByTestId('staff-confirm'))
  await screen.findByText(told)
  expect(post).toHaveBeenCalledWith('/staff/payments/export', { status: 'PAID', reason: 'Muhasebe' })
})
