import { type PermissionName, permissionMask } from '@kelva/contract/permissions'
import type { Channel, PermissionOverwrite } from '@kelva/contract/records'
import { act, screen, waitFor, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { applySession } from '../../../core/account/session'
import { endRolePreview, startRolePreview } from '../../../core/communities/rolePreview'
import { handleDispatch } from '../../../core/gateway/gateway'
import { channelOf, communityOf, ME, memberOf, readyOf, roleOf } from '../../../core/realtime/fixtures'
import { useGatewayStore } from '../../../core/realtime/store'
import { api } from '../../../core/server/api'
import { queryClient } from '../../../core/server/queryClient'
import { ensureNamespaces } from '../../../core/texts/i18n'
import { CommunityCacheSync } from '../../../shell/communityCacheSync'
import { openApp } from '../../../shell/testApp'
import { ChannelSettingsPage } from './ChannelSettingsPage'
import { CHANNEL_SETTINGS_SCREENS } from './sections'

const GENERAL = channelOf('5', '51', { name: 'genel', topic: 'Selam', rateLimitPerUser: 0 })
const CHANNELS = [
  GENERAL,
  channelOf('5', '52', { name: 'Lobi', type: 'VOICE' }),
  channelOf('5', '53', { name: 'Bilgi', type: 'CATEGORY' }),
]

/** Signs in somebody whose one role has the rights. */
function enterWith(...rights: PermissionName[]) {
  const role = roleOf('50', {
    name: 'Yönetici',
    position: 2,
    permissions: String(permissionMask('VIEW_CHANNEL', ...rights)),
  })
  const member = memberOf('5', ME, { roleIds: ['50'] })
  const roles = [roleOf('5', { isEveryone: true }), roleOf('60', { name: 'Üst', position: 3 }), role]
  handleDispatch('READY', readyOf({ communities: [communityOf('5', { roles, channels: CHANNELS, member })] }))
}

const open = (address: string) =>
  openApp(
    [
      {
        path: '/c/:communityId/channels/:channelId/settings/:section?',
        element: (
          <>
            <ChannelSettingsPage />
            <CommunityCacheSync />
          </>
        ),
      },
      { path: '*', element: <CommunityCacheSync /> },
    ],
    address,
  )
const settingsOf = (id: string, section = '') => `/c/5/channels/${id}/settings${section}`
const change = (fields: Partial<Channel>) =>
  act(async () => handleDispatch('CHANNEL_UPDATE', { ...GENERAL, ...fields }))
const storedChannel = () => useGatewayStore.getState().channels['51']

beforeAll(async () => {
  await ensureNamespaces(['communitySettings', 'community'])
  await Promise.all(Object.values(CHANNEL_SETTINGS_SCREENS).map((section) => section.preload()))
})
beforeEach(() => {
  queryClient.clear()
  endRolePreview()
  vi.spyOn(api, 'get').mockResolvedValue([])
  applySession({ accessToken: 'token', user: ME })
})

test.each<[string, PermissionName[], string, string, string | null]>([
  [
    'whoever has no say over the channel sees the channel itself',
    ['MANAGE_WEBHOOKS'],
    settingsOf('51'),
    '/c/5/51',
    null,
  ],
  ['a category has no page to see', [], settingsOf('53'), '/c/5', null],
  ['an unknown channel leads to the community', ['MANAGE_CHANNELS'], settingsOf('59'), '/c/5', null],
  ['rights over roles open the permissions alone', ['MANAGE_ROLES'], settingsOf('51'), settingsOf('51'), 'İzinler'],
  [
    'a section that the channel lacks gives way to the first',
    ['MANAGE_CHANNELS', 'MANAGE_WEBHOOKS'],
    settingsOf('52', '/integrations'),
    settingsOf('52', '/integrations'),
    'Genel Bakış',
  ],
])('%s', async (_, rights, from, to, heading) => {
  enterWith(...rights)
  startRolePreview('5', [])
  const { address } = await open(from)
  expect(address()).toBe(to)
  expect(screen.queryByRole('heading', { level: 1 })?.textContent ?? null).toBe(heading)
  expect(screen.queryByRole('button', { name: 'Kanalı sil' }) !== null).toBe(heading === 'Genel Bakış')
})

test('only what was edited is saved, and what comes in or is typed meanwhile stays', async () => {
  enterWith('MANAGE_CHANNELS')
  const { address, go } = await open(settingsOf('51'))
  await change({ rateLimitPerUser: 45 })
  expect(screen.queryByRole('button', { name: 'Kaydet' })).toBeNull()
  expect(screen.getByRole<HTMLSelectElement>('combobox', { name: 'Yavaş mod' }).selectedOptions[0]?.text).toBe(
    '45 saniye',
  )

  const name = screen.getByRole<HTMLInputElement>('textbox', { name: 'Kanal adı' })
  await userEvent.clear(name)
  await userEvent.type(name, 'Sohbet Odası')
  await go('/home')
  await userEvent.keyboard('{Escape}')
  expect(address()).toBe(settingsOf('51'))

  let answer = (_: Channel) => {}
  const patch = vi.spyOn(api, 'patch').mockReturnValue(new Promise((resolve) => (answer = resolve as typeof answer)))
  await userEvent.click(screen.getByRole('button', { name: 'Kaydet' }))
  expect(patch).toHaveBeenCalledWith('/channels/51', { name: 'sohbet-odası' })
  await userEvent.type(screen.getByRole('textbox', { name: 'Kanal konusu' }), '!')
  await act(async () => answer({ ...GENERAL, name: 'sohbet-odası', rateLimitPerUser: 45 }))
  await waitFor(() => expect(name.value).toBe('sohbet-odası'))
  expect(screen.getByRole<HTMLTextAreaElement>('textbox', { name: 'Kanal konusu' }).value).toBe('Selam!')

  // Nothing can be saved any more, so the edits no longer keep the page.
  await act(async () => handleDispatch('CHANNEL_DELETE', { id: '51', communityId: '5' }))
  expect(address()).toMatch(/^\/c\/5(\/52)?$/)
})

test('people who would lose their own access to a channel are asked first', async () => {
  enterWith('MANAGE_CHANNELS', 'MANAGE_ROLES')
  await open(settingsOf('51', '/permissions'))
  const put = vi.spyOn(api, 'put').mockResolvedValue(GENERAL)
  vi.spyOn(api, 'get').mockResolvedValue(GENERAL)
  const seeing = screen.getByRole('radiogroup', { name: 'Kanalları görüntüle' })
  await userEvent.click(within(seeing).getByRole('radio', { name: 'Reddet' }))
  await userEvent.click(screen.getByRole('button', { name: 'Kaydet' }))
  const question = await screen.findByRole('dialog', { name: 'Bu kanala erişimini kaybedeceksin' })
  expect(put).not.toHaveBeenCalled()
  await userEvent.click(within(question).getByRole('button', { name: 'Yine de devam et' }))
  await waitFor(() => expect(put).toHaveBeenCalledOnce())
})

test('permissions are saved on top of others’ changes, known here or not, and a late answer undoes nothing newer', async () => {
  enterWith('MANAGE_CHANNELS', 'MANAGE_ROLES')
  await open(settingsOf('51', '/permissions'))
  const forEveryone = (allow: string, deny: string) => [{ id: '5', type: 'ROLE', allow, deny } as PermissionOverwrite]
  const get = vi.spyOn(api, 'get').mockResolvedValue({ ...GENERAL, overwrites: forEveryone('0', '512') })
  const put = vi.spyOn(api, 'put').mockImplementation(async () => {
    handleDispatch('CHANNEL_UPDATE', { ...GENERAL, overwrites: forEveryone('1', '0') })
    return { ...GENERAL, overwrites: forEveryone('1', '512') }
  })
  const seeing = screen.getByRole('radiogroup', { name: 'Kanalları görüntüle' })
  await userEvent.click(within(seeing).getByRole('radio', { name: 'İzin ver' }))
  await userEvent.click(screen.getByRole('button', { name: 'Kaydet' }))
  await waitFor(() => expect(screen.queryByRole('button', { name: 'Kaydet' })).toBeNull())
  expect(put).toHaveBeenCalledWith('/channels/51/permissions/5', { type: 'ROLE', allow: '1', deny: '512' })
  expect(storedChannel()?.overwrites).toEqual(forEveryone('1', '0'))

  // If a save removes the user's access to the channel, its answer must not add the channel again.
  get.mockResolvedValue(storedChannel())
  vi.spyOn(api, 'delete').mockImplementation(async () => {
    handleDispatch('CHANNEL_DELETE', { id: '51', communityId: '5' })
    return undefined as never
  })
  await userEvent.click(screen.getByRole('button', { name: 'İzinleri temizle' }))
  await userEvent.click(screen.getByRole('button', { name: 'Kaydet' }))
  await screen.findAllByText('Kanal izinleri kaydedildi.')
  expect(storedChannel()).toBeUndefined()
})

test('a permission that is taken back while it is being saved stays taken back, and waits for its own save', async () => {
  enterWith('MANAGE_CHANNELS', 'MANAGE_ROLES')
  await open(settingsOf('51', '/permissions'))
  const allowed = { ...GENERAL, overwrites: [{ id: '5', type: 'ROLE', allow: '1', deny: '0' } as PermissionOverwrite] }
  vi.spyOn(api, 'get').mockResolvedValue(GENERAL)
  let answer = (_: Channel) => {}
  vi.spyOn(api, 'put').mockReturnValue(new Promise((resolve) => (answer = resolve as typeof answer)))
  const remove = vi.spyOn(api, 'delete').mockResolvedValue(undefined as never)
  const seeing = () => screen.getByRole('radiogroup', { name: 'Kanalları görüntüle' })
  const choose = (name: string) => userEvent.click(within(seeing()).getByRole('radio', { name }))
  await choose('İzin ver')
  await userEvent.click(screen.getByRole('button', { name: 'Kaydet' }))
  await choose('Varsayılan')
  await act(async () => {
    handleDispatch('CHANNEL_UPDATE', allowed)
    answer(allowed)
  })
  expect(within(seeing()).getByRole('radio', { checked: true }).title).toBe('Varsayılan')
  vi.spyOn(api, 'get').mockResolvedValue(allowed)
  await userEvent.click(screen.getByRole('button', { name: 'Kaydet' }))
  await waitFor(() => expect(remove).toHaveBeenCalledWith('/channels/51/permissions/5'))
})

test('people who are removed from the community are led home, not to its closed page', async () => {
  enterWith('MANAGE_CHANNELS')
  const { address } = await open(settingsOf('51'))
  await act(async () => handleDispatch('COMMUNITY_DELETE', { id: '5', reason: 'kicked' }))
  expect(address()).toBe('/home')
})
