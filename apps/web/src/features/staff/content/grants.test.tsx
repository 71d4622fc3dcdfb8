/*
 * Plays the life of an opened grant through the real history and dialog, with only api.get
 * replaced. Before each test the grant is open on the screen. A test then changes the server
 * object and invalidates a query, as a refresh would, and checks what is left on the screen or in
 * the cache. The three cases are an end made elsewhere, a refusal of the messages, and a clock
 * that runs ahead.
 */
import type { ContentAccessGrant, ContentMessage } from '@kelva/contract/staff/content'
import { act, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { userOf } from '../../../core/realtime/fixtures'
import { ApiError, api } from '../../../core/server/api'
import { queryClient } from '../../../core/server/queryClient'
import { ensureNamespaces } from '../../../core/texts/i18n'
import { openApp } from '../../../shell/testApp'
import { SudoProvider } from '../kit'
import { staffContentKeys } from './api'
import { GrantHistory } from './GrantHistory'

const place = { channelId: '7', channelType: 'DM' } as const
/**
 * Read once, so that all times share one start and the grant ends exactly 3,600,000 ms, one hour,
 * after it.
 */
const now = Date.now()
const iso = (at: number) => new Date(at).toISOString()

const grant: ContentAccessGrant = {
  id: '70',
  status: 'ACTIVE',
  place,
  participants: [userOf('2'), userOf('3')],
  reason: 'Mahkemenin sorusu',
  reportId: null,
  legalReference: '2027/12',
  requestedBy: userOf('9'),
  createdAt: iso(now),
  activatedAt: iso(now),
  expiresAt: iso(now + 3_600_000),
  anchorId: '71',
  canView: true,
  notice: null,
}
const said: ContentMessage = {
  id: '71',
  place,
  author: userOf('2'),
  createdAt: iso(now),
  editedAt: null,
  deleted: false,
  content: 'Kimse bilmesin',
  attachments: [],
}

/**
 * The replaced api.get reads this object at each call, so a change takes effect with the next
 * request.
 */
const server = { grant, refuses: false }

beforeAll(() => ensureNamespaces(['staff']))
beforeEach(async () => {
  // A test leaves a closed grant or a refusal behind, so both fields are set back first.
  Object.assign(server, { grant, refuses: false })
  vi.spyOn(api, 'get').mockImplementation(async (path) => {
    if (path === '/staff/content/grants') return { items: [server.grant], next: null } as never
    if (server.refuses) throw new ApiError(403, 'FORBIDDEN', '', { reason: 'GRANT_CLOSED' })
    return { messages: [said] } as never
  })
  // The client is shared by the tests, so answers cached by an earlier one have to go before the
  // app opens.
  queryClient.clear()
  Element.prototype.scrollIntoView = vi.fn()
  await openApp(
    <SudoProvider>
      <GrantHistory />
    </SudoProvider>,
  )
  await look()
})

async function look() {
  await userEvent.click(await screen.findByRole('button', { name: 'Konuşmayı aç' }))
  await screen.findByText(said.content)
}

const readAgain = (queryKey: readonly unknown[]) => act(() => queryClient.invalidateQueries({ queryKey }))
/**
 * The data of all cached queries as one string, so that leftovers are found under whichever key
 * they are.
 */
const remembered = () =>
  JSON.stringify(
    queryClient
      .getQueryCache()
      .getAll()
      .map(({ state }) => state.data),
  )

test('an access that ended in another window closes the conversation here too, and nothing of it is kept', async () => {
  // Only the list reports the end. The dialog has to close because canView turns false, not
  // because its messages were refused.
  server.grant = { ...grant, status: 'CLOSED', canView: false }
  await readAgain(staffContentKeys.grants)
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  expect(screen.getByText('Bu erişim sana açık değil ya da süresi doldu.')).toBeTruthy()
  // The cached conversation goes shortly after the dialog has unmounted, so this has to wait.
  await waitFor(() => expect(remembered()).not.toContain(said.content))
})

test('content that the server does not show any more disappears from the screen', async () => {
  server.refuses = true
  // Only the messages are read again. The list still says that the grant can be viewed, so the
  // dialog stays open and shows the error in place of the content.
  await readAgain(staffContentKeys.grant(grant.id))
  await waitFor(() => expect(screen.queryByText(said.content)).toBeNull())
  expect(screen.getByRole('dialog').textContent).toContain('Bu erişim sana açık değil ya da süresi doldu.')
})

test('on a computer whose clock is ahead, the server decides how long an access lasts', async () => {
  // The dialog from the setup is closed first, so that the next one starts with the changed end.
  await userEvent.keyboard('{Escape}')
  // An end one second in the past looks to this computer as if the access were already over. No
  // timer starts then, so the conversation must open and stay until the list reports the end.
  server.grant = { ...grant, expiresAt: iso(now - 1000) }
  await readAgain(staffContentKeys.grants)
  await look()
  server.grant = { ...grant, status: 'EXPIRED', canView: false }
  await readAgain(staffContentKeys.grants)
  await waitFor(() => expect(screen.queryByText(said.content)).toBeNull())
})
