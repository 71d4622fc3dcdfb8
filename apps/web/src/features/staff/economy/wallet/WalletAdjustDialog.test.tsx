import { ToastProvider } from '@kelva/ui'
import { QueryClient, QueryClientProvider } from '@tanstack/react-query'
import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeAll, expect, test, vi } from 'vitest'
import { ApiError, api } from '../../../../core/server/api'
import { ensureNamespaces } from '../../../../core/texts/i18n'
import { SudoProvider } from '../../kit'
import { WalletAdjustDialog } from './WalletAdjustDialog'

beforeAll(() => ensureNamespaces(['staff']))

test('nobody is paid twice because an answer got lost', async () => {
  const earlier = { id: '1', type: 'ADMIN_ADJUST' }
  let entries = [earlier]
  vi.spyOn(api, 'get').mockImplementation(async () => ({ entries }) as never)
  const post = vi.spyOn(api, 'post').mockImplementation(async () => {
    entries = [{ id: '2', type: 'ADMIN_ADJUST' }, earlier]
    throw new ApiError(0, 'NETWORK', 'Sunucuya ulaşılamıyor.')
  })
  render(
    <QueryClientProvider client={new QueryClient()}>
      <ToastProvider>
        <SudoProvider>
          <WalletAdjustDialog userId="7" entries={entries as never} onClose={() => {}} />
        </SudoProvider>
      </ToastProvider>
    </QueryClientProvider>,
  )
  await userEvent.type(await screen.findByLabelText('Miktar (ZEL)'), '1.250')
  await userEvent.type(screen.getByLabelText(/^Gerekçe/), 'Telafi')
  await userEvent.click(screen.getByTestId('staff-confirm'))
  await screen.findByText(/Sunucuya ulaşılamıyor/)
  await userEvent.click(screen.getByTestId('staff-confirm'))
  await screen.findByText(/az önce yapılmış/)
  expect(post.mock.calls).toEqual([['/staff/economy/wallets/7/adjust', { amount: 1250, reason: 'Telafi' }]])
})
