/*
 * Tests where the settings page of a community leads, judged mainly by the address after opening,
 * navigating or receiving a gateway event. The gateway store is filled through READY before each
 * test and server reads are mocked, so rights and communities come from the fixtures alone. Later
 * events then take rights or the community away while the page is open.
 */
import { permissionMask } from '@kelva/contract/permissions'
import { act, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { applySession } from '../../core/account/session'
import { startRolePreview } from '../../core/communities/rolePreview'
import { handleDispatch } from '../../core/gateway/gateway'
import { communityOf, ME, memberOf, readyOf, roleOf } from '../../core/realtime/fixtures'
import { api } from '../../core/server/api'
import { queryClient } from '../../core/server/queryClient'
import { ensureNamespaces } from '../../core/texts/i18n'
import { CommunityCacheSync } from '../../shell/communityCacheSync'
import { openApp } from '../../shell/testApp'
import { CommunitySettingsPage } from './CommunitySettingsPage'
import { COMMUNITY_SETTINGS_SCREENS } from './sections'

const DETAIL = { id: '5', name: 'Kuzey', tags: [], links: [], systemChannelFlags: 0, defaultNotifications: 'ALL' }
const leader = roleOf('50', { permissions: String(permissionMask('MANAGE_COMMUNITY')) })
const everyone = roleOf('5', { isEveryone: true })

/**
 * The cache sync is mounted on both routes, so it goes on running after a redirect has left the
 * settings.
 */
const open = (address: string) =>
  openApp(
    [
      {
        path: '/c/:communityId/settings/:section?',
        element: (
          <>
            <CommunitySettingsPage />
            <CommunityCacheSync />
          </>
        ),
      },
      { path: '*', element: <CommunityCacheSync /> },
    ],
    address,
  )

beforeAll(async () => {
  await ensureNamespaces(['communitySettings', 'community'])
  // The section screens are loaded beforehand, so that no test has to wait for them at the
  // Suspense fallback.
  await Promise.all(Object.values(COMMUNITY_SETTINGS_SCREENS).map((section) => section.preload()))
})

beforeEach(() => {
  // The query client is shared by the tests, so answers cached by one would otherwise show up in
  // the next.
  queryClient.clear()
  vi.spyOn(api, 'get').mockImplementation(async (path) => (path === '/communities/5' ? DETAIL : []) as never)
  applySession({ accessToken: 'token', user: ME })
  const community = (id: string, roleIds: string[]) =>
    communityOf(id, { name: 'Kuzey', roles: [everyone, leader], member: memberOf(id, ME, { roleIds }) })
  // The user holds the leading role in community 5, is a member without roles in 6, and 9 does not
  // exist. The redirect cases below rely on these three.
  handleDispatch('READY', readyOf({ communities: [community('5', ['50']), community('6', [])] }))
})

test.each([
  ['the first section opens', '/c/5/settings', '/c/5/settings/overview'],
  ['a section that is not there gives way to it', '/c/5/settings/delete', '/c/5/settings/overview'],
  ['whoever may see none is led out', '/c/6/settings/overview', '/c/6'],
  ['an unknown community explains itself', '/c/9/settings', '/c/9'],
])('%s', async (_, from, to) => {
  const { address } = await open(from)
  expect(address()).toBe(to)
})

test('a role preview that is still running hides no section', async () => {
  // The preview is started for no roles at all, while the user's real role still grants the
  // section.
  startRolePreview('5', [])
  const { address } = await open('/c/5/settings/profile')
  expect(address()).toBe('/c/5/settings/profile')
})

test.each<[string, string, () => void]>([
  ['the rights are', '/c/5', () => handleDispatch('COMMUNITY_MEMBER_UPDATE', memberOf('5', ME))],
  ['the community is', '/home', () => handleDispatch('COMMUNITY_DELETE', { id: '5', reason: 'kicked' })],
])('unsaved edits no longer keep the page once %s gone', async (_, to, end) => {
  const { address, go } = await open('/c/5/settings/overview')
  await userEvent.type(await screen.findByRole('textbox', { name: 'Topluluk adı' }), '!')
  // The second address differs from the open one in its query alone, and the unsaved edit must
  // hold that back too.
  for (const elsewhere of ['/home', '/c/5/settings/overview?report=1']) {
    await go(elsewhere)
    expect(address()).toBe('/c/5/settings/overview')
  }
  // Inside act, the rendering and the redirect that follow the event are done before the address
  // is read.
  await act(async () => end())
  expect(address()).toBe(to)
})
