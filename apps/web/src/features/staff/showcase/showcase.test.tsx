/*
 * Runs the showcase editor inside the app with a mocked api.get and checks what each role can do
 * to the draft. Every test starts with open, which signs in a user with the given role, serves the
 * given ids as the stored setting and returns the list of picked communities. Nothing is saved:
 * the expectations look at the rows and buttons after clicks. The texts are matched in Turkish.
 */
import type { StaffRole } from '@kelva/contract/staff/roles'
import { screen, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { applySession } from '../../../core/account/session'
import { handleDispatch } from '../../../core/gateway/gateway'
import { ME, readyOf } from '../../../core/realtime/fixtures'
import { ApiError, api } from '../../../core/server/api'
import { queryClient } from '../../../core/server/queryClient'
import { ensureNamespaces } from '../../../core/texts/i18n'
import { openApp } from '../../../shell/testApp'
import { SudoProvider } from '../kit'
import { ShowcaseEditorPage } from './ShowcaseEditorPage'

const community = (id: string, fields = {}) => ({
  id,
  name: `Topluluk ${id}`,
  iconUrl: '/icon.png',
  memberCount: 10,
  discoverable: true,
  suspended: false,
  discoveryBlocked: false,
  ...fields,
})

/**
 * The session and the READY event come before the page is opened, so the role is known when it
 * first renders. Pass at least one id: the list that is returned does not exist for an empty
 * showcase.
 */
async function open(staffRole: StaffRole, communityIds: string[]) {
  const user = { ...ME, staffRole }
  applySession({ accessToken: 'token', user })
  handleDispatch('READY', readyOf({ user }))
  vi.spyOn(api, 'get').mockImplementation(async (path) => {
    if (path === '/staff/settings')
      return { settings: [{ key: 'discoveryShowcase', value: { communityIds } }] } as never
    // The same two results for every search text: 8, which no test has picked at the start, and 1,
    // which every test has.
    if (path === '/staff/communities') return { items: [community('8'), community('1')], next: null } as never
    // Any other path counts as the detail of one community, with the id as its last segment. The
    // id 404 fails and 2 is suspended; the rest are ordinary.
    const id = path.split('/').at(-1)!
    if (id === '404') throw new ApiError(404, 'UNKNOWN_COMMUNITY', '')
    return community(id, { suspended: id === '2' }) as never
  })
  await openApp(
    <SudoProvider>
      <ShowcaseEditorPage />
    </SudoProvider>,
  )
  return screen.findByTestId('showcase-picked')
}
const rows = (list: HTMLElement) => within(list).getAllByRole('listitem')

beforeAll(() => ensureNamespaces(['staff', 'communitySettings']))
beforeEach(() => {
  // The cache has to go along with the spies: details stay fresh for a minute, so a later test
  // could otherwise show those of an earlier one.
  vi.restoreAllMocks()
  queryClient.clear()
})

test('a community that cannot be read can still be moved, and one that has left Discover is marked', async () => {
  const list = await open('MODERATOR', ['1', '404', '2'])
  // Waits until the details have arrived; before that the rows show bare ids and the texts below
  // would not match.
  await within(list).findByText('Artık Keşfet’te değil')
  await userEvent.click(screen.getByRole('button', { name: 'Yukarı taşı: 404' }))
  // The texts of a row are joined without gaps: 1404 is place 1 and the id 404, and 2Topluluk 110
  // üye is place 2, Topluluk 1 and 10 üye.
  expect(rows(list).map((row) => row.textContent)).toEqual([
    '1404',
    '2Topluluk 110 üye',
    '3Topluluk 210 üyeArtık Keşfet’te değil',
  ])
  expect(screen.getByRole<HTMLButtonElement>('button', { name: 'Yukarı taşı: 404' }).disabled).toBe(true)
})

test('there is room for only six', async () => {
  const list = await open('ADMIN', ['1', '2', '3', '4', '5', '6'])
  const add = await screen.findByRole<HTMLButtonElement>('button', { name: 'Ekle: Topluluk 8' })
  screen.getByText('Vitrin dolu (en fazla 6).')
  expect(add.disabled).toBe(true)
  // Leaves five communities, which enables the add button found earlier; community 8 then takes
  // place 6.
  await userEvent.click(within(list).getByRole('button', { name: 'Vitrinden çıkar: Topluluk 3' }))
  await userEvent.click(add)
  expect(rows(list).at(-1)!.textContent).toBe('6Topluluk 810 üye')
  expect(screen.getByRole<HTMLButtonElement>('button', { name: 'Eklendi: Topluluk 1' }).disabled).toBe(true)
})

test('people who may only view have no buttons', async () => {
  await open('SUPPORT', ['1'])
  // Searches the whole screen, so a save button would fail this too. The list has already been
  // found, so the buttons are not merely still loading.
  expect(screen.queryAllByRole('button')).toEqual([])
  expect(screen.queryByTestId('showcase-search')).toBeNull()
})
