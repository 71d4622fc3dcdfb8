import type { PrivacyRequest } from '@kelva/contract/staff/privacy'
import { screen, waitFor, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { api } from '../../../core/server/api'
import { queryClient } from '../../../core/server/queryClient'
import { ensureNamespaces } from '../../../core/texts/i18n'
import { openApp } from '../../../shell/testApp'
import { LastingDialogs, SudoProvider } from '../kit'
import { PrivacyRequestList } from './PrivacyRequestList'

beforeAll(() => ensureNamespaces(['staff']))
beforeEach(() => {
  vi.restoreAllMocks()
  queryClient.clear()
})

const request: PrivacyRequest = {
  id: '7',
  kind: 'DELETION',
  channel: 'email',
  status: 'OPEN',
  requesterName: 'Derya Koç',
  requesterEmail: 'derya@posta.example',
  user: null,
  details: '',
  resolution: null,
  receivedAt: '2027-01-01T10:00:00Z',
  dueAt: '2027-01-31T10:00:00Z',
  closedAt: null,
  handledBy: null,
}

async function open() {
  let items = [request]
  vi.spyOn(api, 'get').mockImplementation(async () => ({ items, next: null, counts: { open: 1, overdue: 0 } }) as never)
  const patch = vi.spyOn(api, 'patch').mockImplementation(async (_, change) => {
    items = [{ ...items[0]!, ...(change as object) }]
    return undefined as never
  })
  await openApp(
    <SudoProvider>
      <LastingDialogs>
        <PrivacyRequestList />
      </LastingDialogs>
    </SudoProvider>,
  )
  await screen.findByText('Derya Koç')
  return { patch, store: (changes: Partial<PrivacyRequest>) => (items = [{ ...request, ...changes }]) }
}

test('nobody reopens a request by mistake that a colleague has closed meanwhile', async () => {
  const { patch, store } = await open()
  const status = (name: string) =>
    within(screen.getByRole('radiogroup', { name: 'Başvurunun durumu' })).getByRole('radio', { name })
  await userEvent.click(status('İşlemde'))
  await waitFor(() => expect(status('İşlemde').getAttribute('aria-checked')).toBe('true'))
  expect(patch).toHaveBeenCalledTimes(1)

  store({ status: 'DONE', closedAt: '2027-01-02T10:00:00Z' })
  await userEvent.click(status('Açık'))
  await screen.findByText('Bu arada başka biri bunu değiştirdi. Liste yenilendi.')
  await waitFor(() => expect(status('Yanıtlandı').getAttribute('aria-checked')).toBe('true'))
  expect(patch).toHaveBeenCalledTimes(1)
})

test('a colleague’s newer result must be read before it can be replaced', async () => {
  const { patch, store } = await open()
  await userEvent.click(screen.getByRole('button', { name: 'Sonucu yaz' }))
  await userEvent.type(screen.getByRole('textbox'), 'Veriler gönderildi')
  store({ resolution: 'Kimliği doğrulanmadı' })
  await userEvent.click(screen.getByTestId('staff-confirm'))
  await screen.findByText(/bir sonuç yazdı: “Kimliği doğrulanmadı”/)
  expect(patch).not.toHaveBeenCalled()
  await userEvent.click(screen.getByTestId('staff-confirm'))
  await waitFor(() =>
    expect(patch).toHaveBeenCalledWith('/staff/privacy/requests/7', { resolution: 'Veriler gönderildi' }),
  )
})
