/*
 * Drives the advanced and the deletion sections through the rendered app, with the API mocked and
 * gateway events dispatched by hand. The cases centre on requests whose outcome is uncertain: an
 * answer that is lost, refused or late, while an event or a second try tells what really happened.
 * Each test starts from an emptied query cache and a signed-in owner of community 5. Controls are
 * found by their Turkish labels, so the namespaces have to be loaded first.
 */
import { act, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { applySession } from '../../core/account/session'
import { handleDispatch } from '../../core/gateway/gateway'
import { communityOf, ME, memberOf, readyOf, userOf } from '../../core/realtime/fixtures'
import { ApiError, api } from '../../core/server/api'
import { queryClient } from '../../core/server/queryClient'
import { ensureNamespaces } from '../../core/texts/i18n'
import { CommunityCacheSync } from '../../shell/communityCacheSync'
import { openApp } from '../../shell/testApp'
import { CommunityAdvancedSection } from './advanced/CommunityAdvancedSection'
import { DeleteCommunitySection } from './deletion/DeleteCommunitySection'

/**
 * 120 seconds and `de` are what the third test expects to see as the chosen options.
 */
const DETAIL = { id: '5', afkChannelId: null, afkTimeout: 120, defaultNotifications: 'ALL', preferredLocale: 'de' }
/**
 * Stands for a request that got no answer, so the client cannot know whether the server carried it
 * out.
 */
const LOST = new ApiError(0, 'NETWORK', '')
/**
 * The user, a bot with id 2, and 40 people with the ids 3 to 42: more candidates than the 25 that
 * the dialog lists.
 */
const people = [ME, userOf('2', { bot: true }), ...Array.from({ length: 40 }, (_, i) => userOf(String(i + 3)))]

/**
 * The community's name holds both a dotless and a dotted capital I, which the deletion tests rely
 * on. Calling this again replaces the session, as the first test does to turn two-factor sign-in
 * on.
 */
function signIn(twoFactorEnabled = false) {
  const user = { ...ME, twoFactorEnabled }
  applySession({ accessToken: 'token', user })
  const community = communityOf('5', { name: 'Işı İz', ownerId: ME.id })
  handleDispatch('READY', readyOf({ user, communities: [community] }))
}

beforeAll(() => ensureNamespaces(['communitySettings', 'community']))
beforeEach(() => {
  // The client is shared by the whole module, so answers cached by one test would otherwise reach
  // the next.
  queryClient.clear()
  // Member lists ignore any search and return everybody. Paths that are not listed here get an
  // empty array.
  vi.spyOn(api, 'get').mockImplementation(async (path) => {
    if (path === '/communities/5') return DETAIL as never
    return (path.endsWith('/members') ? { members: people.map((user) => memberOf('5', user)) } : []) as never
  })
  signIn()
})

async function openTransfer() {
  await openApp(<CommunityAdvancedSection communityId="5" />)
  await userEvent.click(await screen.findByRole('button', { name: 'Sahipliği devret' }))
  await userEvent.click(await screen.findByRole('radio', { name: /User 3/ }))
}

test('ownership goes to one of 25 people; Enter in the search hands nothing on', async () => {
  signIn(true)
  // The refusal's own text differs from the one expected at the end, which shows that the message
  // is chosen by the error's code.
  const post = vi.spyOn(api, 'post').mockRejectedValue(new ApiError(403, 'REAUTH_REQUIRED', 'Hayır.'))
  await openTransfer()
  expect(screen.getAllByRole('radio', { name: /@user/ })).toHaveLength(25)
  await userEvent.type(screen.getByLabelText('Şifren'), ' gizli ')
  const confirm = screen.getByRole<HTMLButtonElement>('button', { name: 'User 3 kişisine devret' })
  const code = screen.getByRole('textbox', { name: 'İki adımlı doğrulama kodu' })
  // Spaces alone do not count as a code. They stay in the field, so the next input is added behind
  // them.
  await userEvent.type(code, '  ')
  expect(confirm.disabled).toBe(true)
  await userEvent.type(code, 'ab12-cd34 ')
  await userEvent.type(screen.getByRole('searchbox', { name: 'Üye ara' }), 'x{Enter}')
  expect(post).not.toHaveBeenCalled()
  await userEvent.click(confirm)
  // The code is sent without its outer spaces, but the password keeps them, since they can be part
  // of it.
  expect(post).toHaveBeenCalledWith('/communities/5/transfer', { userId: '3', password: ' gizli ', code: 'ab12-cd34' })
  expect((await screen.findByRole('alert')).textContent).toBe('Şifre hatalı.')
})

test('a transfer whose answer got lost counts as soon as the community has its new owner', async () => {
  vi.spyOn(api, 'post').mockRejectedValue(LOST)
  await openTransfer()
  await userEvent.type(screen.getByLabelText('Şifren'), 'gizli')
  await userEvent.click(screen.getByRole('button', { name: 'User 3 kişisine devret' }))
  await screen.findByRole('alert')
  // The request has already failed on screen. This event is the only sign that the transfer went
  // through, and it has to be enough to report success and close the dialog.
  act(() => handleDispatch('COMMUNITY_UPDATE', { id: '5', ownerId: '3' }))
  await screen.findByText('Sahiplik User 3 kişisine devredildi')
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  // The user is no longer the owner, so the offer to transfer is gone.
  expect(screen.queryByRole('button', { name: 'Sahipliği devret' })).toBeNull()
})

test('values that the server would refuse are shown, but never sent back', async () => {
  const patch = vi.spyOn(api, 'patch').mockResolvedValue(DETAIL)
  await openApp(<CommunityAdvancedSection communityId="5" />)
  const chosen = (name: string) => screen.getByRole<HTMLSelectElement>('combobox', { name }).selectedOptions[0]?.text
  await screen.findByText('Tercih edilen dil')
  expect([chosen('AFK süresi'), chosen('Dil')]).toEqual(['2 dakika', 'de'])
  await userEvent.click(screen.getByRole('radio', { name: /Yalnızca @bahsetmeler/ }))
  await userEvent.click(screen.getByRole('button', { name: 'Kaydet' }))
  // The body holds the edited field alone. The locale and the timeout are displayed but left out.
  expect(patch).toHaveBeenCalledWith('/communities/5', { defaultNotifications: 'MENTIONS' })
})

/**
 * The `*` entry gives the tests that leave the page, for `/home` or `/friends`, something to land
 * on.
 */
const openDeletion = () =>
  openApp(
    [
      { path: '/c/5/settings/delete', element: <DeleteCommunitySection communityId="5" /> },
      { path: '*', element: <CommunityCacheSync /> },
    ],
    '/c/5/settings/delete',
  )

test('a community is deleted only by its exact name, once, and a second try finds that the first one succeeded', async () => {
  const remove = vi.spyOn(api, 'delete').mockRejectedValue(LOST)
  const { address } = await openDeletion()
  const name = screen.getByRole('textbox')
  for (const wrong of ['Işı Iz', 'ışı iz', 'Işı  İz']) {
    await userEvent.clear(name)
    await userEvent.type(name, `${wrong}{Enter}`)
  }
  expect(remove).not.toHaveBeenCalled()
  await userEvent.clear(name)
  // Outer spaces are forgiven, and the request carries the name without them.
  await userEvent.type(name, ' Işı İz {Enter}{Enter}')
  await screen.findByText('Sunucuya ulaşılamıyor. Bağlantını kontrol et.')
  // On the second try the community is unknown to the server, which counts as success: the first
  // request did its work although its answer was lost.
  remove.mockRejectedValue(new ApiError(404, 'UNKNOWN_COMMUNITY', 'Yok.'))
  await userEvent.type(name, '{Enter}')
  await screen.findByText('Işı İz silindi')
  expect(address()).toBe('/home')
  expect(remove.mock.calls.every(([path]) => path === '/communities/5')).toBe(true)
  expect(remove.mock.calls.map(([, body]) => body)).toContainEqual({ name: 'Işı İz' })
})

test('the end of a community is reported once, whether its event or its answer comes first', async () => {
  let answer = () => {}
  // The promise is created right here, so `answer` is set before the form is submitted, and the
  // request stays open until the test calls it.
  vi.spyOn(api, 'delete').mockReturnValue(new Promise((resolve) => (answer = () => resolve(undefined as never))))
  const { address, go } = await openDeletion()
  await userEvent.type(screen.getByRole('textbox'), 'Işı İz{Enter}')
  await go('/friends')
  act(() => handleDispatch('COMMUNITY_DELETE', { id: '5', reason: 'deleted' }))
  // The full stop matters: this is the text for the event, while the answer's text in the test
  // above has none. The pattern further down matches both, so a second report would be counted.
  await screen.findByText('Işı İz silindi.')
  await act(async () => answer())
  expect(screen.getAllByText(/Işı İz silindi/)).toHaveLength(1)
  expect(address()).toBe('/friends')
})
