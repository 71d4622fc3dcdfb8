/*
 * Renders the inbox against a small in-memory list and checks that a double click changes one
 * message only. The mocked read filters the list by status and the mocked patch rewrites it, so a
 * handled message leaves the list and the next one takes its place.
 */
import type { ContactStatus } from '@kelva/contract/staff/choices'
import type { ContactMessage } from '@kelva/contract/staff/inboxes'
import { fireEvent, screen, waitFor, within } from '@testing-library/react'
import { beforeAll, expect, test, vi } from 'vitest'
import { userOf } from '../../../core/realtime/fixtures'
import { useGatewayStore } from '../../../core/realtime/store'
import { api } from '../../../core/server/api'
import { ensureNamespaces } from '../../../core/texts/i18n'
import { openApp } from '../../../shell/testApp'
import { SudoProvider } from '../kit'
import { ContactInbox } from './ContactInbox'

beforeAll(() => ensureNamespaces(['staff']))

const message = (id: string, name: string): ContactMessage => ({
  id,
  name,
  email: `${id}@posta.example`,
  topic: 'destek',
  message: 'Merhaba',
  locale: 'tr',
  status: 'NEW',
  handledBy: null,
  createdAt: '2026-06-01T12:00:00.000Z',
})

test('the second click of a double click does not hit the message that moves up', async () => {
  let messages = [message('2', 'Arda'), message('1', 'Hatice')]
  vi.spyOn(api, 'get').mockImplementation((async (_: string, { query }: { query: { status: ContactStatus } }) => ({
    items: messages.filter(({ status }) => status === query.status),
    next: null,
  })) as never)
  const patch = vi.spyOn(api, 'patch').mockImplementation((async (address: string, change: object) => {
    // Matching by the end of the address works because neither of the ids '1' and '2' ends with
    // the other.
    messages = messages.map((one) => (address.endsWith(one.id) ? { ...one, ...change } : one))
  }) as never)
  useGatewayStore.setState({ me: { ...userOf('9'), staffRole: 'SUPPORT' } })
  await openApp(
    <SudoProvider>
      <ContactInbox />
    </SudoProvider>,
  )

  // Every row has a radio of this name, so the search is limited to the row of the sender.
  const choice = async (name: string) =>
    within((await screen.findByText(name)).closest('li')!).getByRole('radio', { name: 'İnceleniyor' })
  fireEvent.click(await choice('Arda'), { detail: 1 })
  await waitFor(() => expect(screen.queryByText('Arda')).toBeNull())
  fireEvent.click(await choice('Hatice'), { detail: 2 })
  // A wrong second request could only show up later, so it gets 20 ms before the calls are
  // compared.
  await new Promise((resolve) => setTimeout(resolve, 20))
  expect(patch.mock.calls).toEqual([['/staff/contact/2', { status: 'IN_PROGRESS' }]])
})
