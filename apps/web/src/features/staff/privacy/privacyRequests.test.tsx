import type { PrivacyRequest } from '@kelva/contract/staff/privacy'
import { screen, waitFor, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeAll, expect, test, vi } from 'vitest'
import { api } from '../../../core/server/api'
import { ensureNamespaces } from '../../../core/texts/i18n'
import { openApp } from '../../../shell/testApp'
import { LastingDialogs, SudoProvider } from '../kit'
import { PrivacyRequestList } from './PrivacyRequestList'

beforeAll(() => ensureNamespaces(['staff']))

test('nobody opens a request again that a colleague has closed since the list was read', async () => {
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
  const status = (name: string) =>
    within(screen.getByRole('radiogroup', { name: 'Başvurunun durumu' })).getByRole('radio', { name })
  await screen.findByText('Derya Koç')
  await userEvent.click(status('İşlemde'))
  await waitFor(() => expect(status('İşlemde').getAttribute('aria-checked')).toBe('true'))
  expect(patch).toHaveBeenCalledTimes(1)

  items = [{ ...request, status: 'DONE', closedAt: '2027-01-02T10:00:00Z' }]
  await userEvent.click(status('Açık'))
  await screen.findByText('Bu arada başka biri bunu değiştirdi. Liste yenilendi.')
  await waitFor(() => expect(status('Yanıtlandı').getAttribute('aria-checked')).toBe('true'))
  expect(patch).toHaveBeenCalledTimes(1)
})
