/*
 * Drives the team page and its role dialog inside the app's shell, with spies on api in place of
 * the server. open signs in with a given role and shows three members; the tests then click and
 * type as a user would, and check the button texts, the request bodies and the final message. The
 * queries use the Turkish texts of the interface.
 */
import type { StaffRole } from '@kelva/contract/staff/roles'
import { screen, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { applySession } from '../../../core/account/session'
import { handleDispatch } from '../../../core/gateway/gateway'
import { ME, readyOf, userOf } from '../../../core/realtime/fixtures'
import { api } from '../../../core/server/api'
import { queryClient } from '../../../core/server/queryClient'
import { ensureNamespaces } from '../../../core/texts/i18n'
import { openApp } from '../../../shell/testApp'
import { SudoProvider } from '../kit'
import { StaffTeamPage } from './StaffTeamPage'

/**
 * The position gives the id: Ada is 1, Kerem 2 and Nil 3. Ada shares her id with ME and so is the
 * viewer's own row, whatever role the test signs in with.
 */
const ROLES: [name: string, role: StaffRole][] = [
  ['Ada', 'OWNER'],
  ['Kerem', 'ADMIN'],
  ['Nil', 'MODERATOR'],
]

async function open(myRole: StaffRole) {
  const user = { ...ME, staffRole: myRole }
  applySession({ accessToken: 'token', user })
  // The page takes the viewer's id from the gateway's store, so this event has to come before the
  // page is rendered.
  handleDispatch('READY', readyOf({ user }))
  const members = ROLES.map(([displayName, role], index) => ({
    user: userOf(String(index + 1), { displayName }),
    role,
    mfaEnabled: true,
    lastActiveAt: null,
  }))
  // The same answer for any GET, whatever its path.
  vi.spyOn(api, 'get').mockResolvedValue({ members, pending: [] } as never)
  await openApp(
    <SudoProvider>
      <StaffTeamPage />
    </SudoProvider>,
  )
  // The rows come from the mocked answer, so a visible name means that the list has loaded.
  await screen.findByText('Nil')
}
const row = (name: string) => within(screen.getByText(name).closest('li')!)
const confirm = () => screen.getByTestId<HTMLButtonElement>('staff-confirm')

beforeAll(() => ensureNamespaces(['staff', 'communitySettings']))
beforeEach(() => {
  vi.restoreAllMocks()
  // Otherwise a test could begin with the team that the one before it left in the cache.
  queryClient.clear()
})

test('only owners change the team, and nobody changes their own role', async () => {
  await open('ADMIN')
  expect(screen.queryAllByRole('button')).toEqual([])
})

test('a change to or from a high role needs a second person', async () => {
  await open('OWNER')
  expect(row('Ada').queryByRole('button')).toBeNull()
  const put = vi.spyOn(api, 'put').mockResolvedValue({} as never)

  await userEvent.click(row('Nil').getByRole('button', { name: 'Rolü değiştir' }))
  await userEvent.type(screen.getByRole('textbox', { name: 'Gerekçe' }), 'Yeni görev')
  // A reason alone is not enough: the chosen role is still MODERATOR, which Nil already has.
  expect(confirm().disabled).toBe(true)
  const choose = async (role: RegExp) => {
    await userEvent.click(screen.getByRole('radio', { name: role }))
    return [confirm().textContent, screen.queryByText(/ikinci bir yetkilinin onayını ister/) !== null]
  }
  expect(await choose(/^Destek/)).toEqual(['Kaydet', false])
  expect(await choose(/^Kurucu/)).toEqual(['Onaya gönder', true])
  expect(await choose(/^Ekipten çıkar/)).toEqual(['Kaydet', false])
  await userEvent.click(confirm())
  expect(put).toHaveBeenCalledWith('/staff/team/3', { role: null, reason: 'Yeni görev' })
  expect(await screen.findByText('Kaydedildi')).toBeTruthy()

  await userEvent.click(row('Kerem').getByRole('button', { name: 'Rolü değiştir' }))
  // The old role counts as well: Nil could leave MODERATOR without approval, but Kerem is leaving
  // ADMIN.
  expect(await choose(/^Moderatör/)).toEqual(['Onaya gönder', true])
})

test('a new member needs a name, and a request that waits is not reported as saved', async () => {
  await open('OWNER')
  // An answer with an approval means that the change waits, whereas the empty object in the test
  // above counts as saved.
  const post = vi.spyOn(api, 'post').mockResolvedValue({ approval: { id: '9' } } as never)
  await userEvent.click(screen.getByRole('button', { name: 'Ekibe ekle' }))
  expect(screen.queryByRole('radio', { name: /^Ekipten çıkar/ })).toBeNull()
  await userEvent.type(screen.getByRole('textbox', { name: 'Gerekçe' }), 'Yeni')
  const username = screen.getByRole('textbox', { name: 'Kullanıcı adı' })
  // Trimmed, this is one character, below the minimum of two. The next input makes it " ece ",
  // which is sent as "ece".
  await userEvent.type(username, ' e')
  expect(confirm().disabled).toBe(true)
  await userEvent.type(username, 'ce ')
  await userEvent.click(screen.getByRole('radio', { name: /^Yönetici/ }))
  await userEvent.click(confirm())
  expect(post).toHaveBeenCalledWith('/staff/team', { username: 'ece', role: 'ADMIN', reason: 'Yeni' })
  expect(await screen.findByText('İstek onaya gönderildi')).toBeTruthy()
  expect(screen.queryByText('Kaydedildi')).toBeNull()
})
