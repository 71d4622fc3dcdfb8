import { ToastProvider } from '@kelva/ui'
import { QueryClient, QueryClientProvider } from '@tanstack/react-query'
import { render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeAll, expect, test, vi } from 'vitest'
import { ApiError, api } from '../../../../core/server/api'
import { ensureNamespaces } from '../../../../core/texts/i18n'
import { SudoProvider } from '../../kit'
import { WalletAdjustDialog } from './WalletAdjustDialog'

beforeAll(() => ensureNamespaces(['staff']))

test('a lost answer pays nobody twice, and a second payment after a colleague’s needs a confirmation', async () => {
  const entryOf = (id: string, amount: number, reason: string) => ({ id, type: 'ADMIN_ADJUST', amount, reason })
  const seen = [entryOf('1', 1250, 'Telafi')]
  let entries = [entryOf('2', 300, 'Özür'), ...seen]
  vi.spyOn(api, 'get').mockImplementation(async () => ({ entries }) as never)
  const post = vi.spyOn(api, 'post').mockImplementation(async () => {
    entries = [entryOf('3', 1250, 'Telafi'), ...entries]
    throw new ApiError(0, 'NETWORK', 'Sunucuya ulaşılamıyor.')
  })
  const onClose = vi.fn()
  render(
    <QueryClientProvider client={new QueryClient()}>
      <ToastProvider>
        <SudoProvider>
          <WalletAdjustDialog userId="7" entries={seen as never} onClose={onClose} />
        </SudoProvider>
      </ToastProvider>
    </QueryClientProvider>,
  )
  await userEvent.type(await screen.findByLabelText('Miktar (ZEL)'), '1.250')
  await userEvent.type(screen.getByLabelText(/^Gerekçe/), 'Telafi')
  const confirm = () => userEvent.click(screen.getByTestId('staff-confirm'))
  await confirm()
  await screen.findByText(/bu cüzdanı düzeltti: 300 ZEL/)
  await confirm()
  await screen.findByText(/Sunucuya ulaşılamıyor/)
  await confirm()
  await waitFor(() => expect(onClose).toHaveBeenCalled())
  expect(post.mock.calls).toEqual([['/staff/economy/wallets/7/adjust', { amount: 1250, reason: 'Telafi' }]])
})
