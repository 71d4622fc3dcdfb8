/*
 * Runs the export and decision dialogs through a user's steps: type a reason, confirm, read the
 * resulting text. Spies on api.get and api.post stand in for the server, while the dialogs' own
 * checks and the staff texts are real. Both refund tests confirm twice in the same open dialog,
 * because the second try must take another path than the first.
 */
import type { StaffPayment } from '@kelva/contract/staff/payments'
import { ToastProvider } from '@kelva/ui'
import { QueryClient, QueryClientProvider } from '@tanstack/react-query'
import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import type { ReactNode } from 'react'
import { beforeAll, expect, test, vi } from 'vitest'
import { ApiError, api } from '../../../core/server/api'
import { ensureNamespaces } from '../../../core/texts/i18n'
import { SudoProvider } from '../kit'
import { PaymentDecisionDialog } from './PaymentDecisionDialog'
import { PaymentExportDialog } from './PaymentExportDialog'

// The tests look for translated texts, so these must be loaded before the first render.
beforeAll(() => ensureNamespaces(['staff']))

const open = (dialog: ReactNode) =>
  render(
    <QueryClientProvider client={new QueryClient()}>
      <ToastProvider>
        <SudoProvider>{dialog}</SudoProvider>
      </ToastProvider>
    </QueryClientProvider>,
  )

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
  // The subclass keeps the URL constructor usable while createObjectURL is replaced. With
  // undefined in its place, downloadCsv returns false and the error toast is expected.
  vi.stubGlobal('URL', Object.assign(class extends URL {}, { createObjectURL, revokeObjectURL: () => {} }))
  // The download link is still clicked, but without following its address.
  vi.spyOn(HTMLAnchorElement.prototype, 'click').mockReturnValue()
  const post = vi.spyOn(api, 'post').mockResolvedValue({ csv: 'order', filename: 'odemeler.csv', ...counts })
  open(<PaymentExportDialog filters={{ status: 'PAID' }} onClose={() => {}} />)
  await userEvent.type(await screen.findByRole('textbox'), 'Muhasebe')
  await userEvent.click(screen.getByTestId('staff-confirm'))
  await screen.findByText(told)
  expect(post).toHaveBeenCalledWith('/staff/payments/export', { status: 'PAID', reason: 'Muhasebe' })
})

test('a person who refunds learns that the buyer has seen the code meanwhile, and decides again', async () => {
  const payment = { id: '9', amountKurus: 5000, provider: 'paytr', codesViewed: false } as StaffPayment
  // The dialog was opened with codesViewed false and now reads true, so the first confirm has to
  // stop.
  vi.spyOn(api, 'get').mockResolvedValue({ items: [{ ...payment, codesViewed: true }] })
  // The reset drops calls recorded by earlier tests, which the check for no calls could otherwise
  // count.
  const post = vi.spyOn(api, 'post').mockReset().mockResolvedValue({ outcome: 'refunded' })
  open(<PaymentDecisionDialog payment={payment} decision="refund" onClose={() => {}} />)
  await userEvent.type(await screen.findByRole('textbox'), 'Kod çalışmıyor')
  await userEvent.click(screen.getByTestId('staff-confirm'))
  await screen.findByText(/^Alıcı bu arada kodu gördü/)
  // The conflict comes before the request. The second confirm goes through because the dialog
  // remembers that the user was told.
  expect(post).not.toHaveBeenCalled()
  await userEvent.click(screen.getByTestId('staff-confirm'))
  await screen.findByText('İade edildi')
})

test('a refund whose answer was lost is not requested twice, and is reported as done', async () => {
  const payment = { id: '9', amountKurus: 5000, provider: 'paytr', status: 'PAID' } as StaffPayment
  // The first read still says PAID, so a refund is posted and fails. The second says REFUNDED, so
  // the dialog reports success without posting again.
  vi.spyOn(api, 'get')
    .mockResolvedValueOnce({ items: [payment] })
    .mockResolvedValueOnce({ items: [{ ...payment, status: 'REFUNDED' }] })
  const post = vi
    .spyOn(api, 'post')
    .mockReset()
    .mockRejectedValue(new ApiError(0, 'NETWORK', ''))
  open(<PaymentDecisionDialog payment={payment} decision="refund" onClose={() => {}} />)
  await userEvent.type(await screen.findByRole('textbox'), 'Kod çalışmıyor')
  await userEvent.click(screen.getByTestId('staff-confirm'))
  // Waits until the first try has failed, so that the second click starts a new one.
  await screen.findByRole('alert')
  await userEvent.click(screen.getByTestId('staff-confirm'))
  await screen.findByText('İade edildi')
  expect(post).toHaveBeenCalledOnce()
})
