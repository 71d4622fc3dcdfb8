import type { Webhook } from '@kelva/contract/integrations'
import { permissionMask } from '@kelva/contract/permissions'
import { webhookNameProblem } from '@kelva/contract/webhooks'
import { act, cleanup, screen, waitFor, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { applySession } from '../../../core/account/session'
import { handleDispatch } from '../../../core/gateway/gateway'
import { channelOf, communityOf, ME, memberOf, readyOf, roleOf, settingsOf } from '../../../core/realtime/fixtures'
import { api } from '../../../core/server/api'
import { queryClient } from '../../../core/server/queryClient'
import { ensureNamespaces } from '../../../core/texts/i18n'
import { blockIfDirty } from '../../../shell/parts/unsaved'
import { openApp } from '../../../shell/testApp'
import { WebhooksSection } from './WebhooksSection'
import { webhookPatch } from './webhookLists'

const SECRET = 'https://kelva.test/api/v1/webhooks/900/very-secret'

const hook = (id: string, channelId: string, fields: Partial<Webhook> = {}): Webhook => ({
  id,
  type: 'INCOMING',
  name: `Kanca ${id}`,
  avatarUrl: null,
  channelId,
  creator: null,
  createdAt: '2026-05-01T00:00:00.000Z',
  ...fields,
})

/** The server's data. */
let webhooks: Webhook[]
let community: { rulesChannelId: string | null; systemChannelId: string | null }

beforeAll(() => ensureNamespaces(['communitySettings', 'community']))
beforeEach(() => {
  queryClient.clear()
  webhooks = []
  community = { rulesChannelId: null, systemChannelId: null }
  vi.spyOn(api, 'get').mockImplementation(async (path) => {
    if (path === '/communities/5') return community as never
    const [, channelId] = /^\/channels\/(\d+)/.exec(path) ?? []
    return webhooks.filter((webhook) => !channelId || webhook.channelId === channelId) as never
  })
  vi.spyOn(api, 'post').mockImplementation(async (path, body) => {
    const [, channelId] = /^\/channels\/(\d+)/.exec(path) ?? []
    const webhook = channelId ? hook('900', channelId, body as object) : webhooks.find(({ id }) => path.includes(id))!
    webhooks = [...webhooks.filter(({ id }) => id !== webhook.id), webhook]
    return { ...webhook, token: 'very-secret', url: SECRET } as never
  })
  applySession({ accessToken: 'token', user: ME })
  const roles = [
    roleOf('5', { isEveryone: true, permissions: String(permissionMask('VIEW_CHANNEL', 'MANAGE_WEBHOOKS')) }),
  ]
  const deny = { id: '5', type: 'ROLE' as const, allow: '0', deny: String(permissionMask('MANAGE_WEBHOOKS')) }
  const channels = [
    channelOf('5', '60', { type: 'CATEGORY', name: 'Sohbet', position: 0 }),
    channelOf('5', '61', { name: 'genel', parentId: '60', position: 0 }),
    channelOf('5', '62', { name: 'duyurular', type: 'ANNOUNCEMENT', position: 9 }),
    channelOf('5', '63', { name: 'yönetim', parentId: '60', position: 1, overwrites: [deny] }),
    channelOf('5', '64', { name: 'Lobi', type: 'VOICE', parentId: '60', position: 2 }),
  ]
  handleDispatch('READY', readyOf({ communities: [communityOf('5', { roles, channels, member: memberOf('5', ME) })] }))
})
afterEach(() => vi.restoreAllMocks())

const press = async (name: string | RegExp) => userEvent.click(await screen.findByRole('button', { name }))

test('webhooks are listed by channel, in the order of the sidebar, and can be changed only where the user may', async () => {
  webhooks = [
    hook('1', '99'),
    hook('2', '61', { createdAt: '2026-06-01T00:00:00.000Z' }),
    hook('3', '63'),
    hook('4', '61', { type: 'FOLLOWER', createdAt: '2026-01-01T00:00:00.000Z' }),
    hook('5', '61'),
    hook('6', '62'),
  ]
  await openApp(<WebhooksSection communityId="5" />)
  const groups = await screen.findAllByRole('region')
  expect(groups.map((group) => within(group).getByRole('heading').textContent)).toEqual([
    'duyurular',
    'genel',
    'yönetim',
    'Gizli kanal',
  ])
  expect(
    within(groups[1]!)
      .getAllByText(/^Kanca/)
      .map((name) => name.textContent),
  ).toEqual(['Kanca 5', 'Kanca 2', 'Kanca 4'])
  expect(within(groups[1]!).queryByText('2 / 15')).not.toBeNull()
  expect(groups.map((group) => within(group).queryAllByRole('button').length)).toEqual([3, 7, 0, 0])
})

test('an address is shown once, to its creator, hidden from viewers of a stream, and stored nowhere', async () => {
  await openApp(<WebhooksSection communityId="5" />)
  await press('Yeni webhook')
  const name = screen.getByRole('textbox', { name: 'Ad' })
  await userEvent.type(name, 'Sistem{Enter}')
  screen.getByText('Bu ad kullanılamaz.')
  await userEvent.clear(name)
  await userEvent.type(name, ' Bülten {Enter}')
  const address = await screen.findByRole<HTMLInputElement>('textbox', { name: "Webhook URL'si" })
  expect(address.value).toBe(SECRET)
  // Going back would lose it.
  expect(blockIfDirty()).toBe(true)
  expect(api.post).toHaveBeenCalledWith('/channels/62/webhooks', { name: 'Bülten' })
  act(() => handleDispatch('USER_SETTINGS_UPDATE', settingsOf({ streamerMode: true })))
  expect(address.value).toMatch(/^•+$/)
  await press('Tamam')

  await press('Bülten için yeni URL oluştur')
  await press("URL'yi yenile")
  // The confirmation closes after the address has come, and leaves it there.
  await waitFor(() => expect(screen.getAllByRole('dialog')).toHaveLength(1))
  await screen.findByText('Yeni URL oluşturuldu')
  await press('Tamam')
  expect(
    JSON.stringify(
      queryClient
        .getQueryCache()
        .getAll()
        .map(({ state }) => state.data),
    ),
  ).not.toContain('secret')
})

test('a full channel accepts no more webhooks, until one of its own is moved', async () => {
  webhooks = Array.from({ length: 15 }, (_, index) => hook(String(100 + index), '62'))
  await openApp(<WebhooksSection communityId="5" />)
  await press("Kanca 100 webhook'unu düzenle")
  const options = () => screen.getAllByRole<HTMLOptionElement>('option').map(({ text, disabled }) => [text, disabled])
  expect(options()).toEqual([
    ['#duyurular', false],
    ['#genel', false],
  ])
  await press('Vazgeç')
  await press('Yeni webhook')
  expect(options()).toEqual([
    ['#duyurular (dolu)', true],
    ['#genel', false],
  ])
  expect(screen.getByRole<HTMLSelectElement>('combobox').value).toBe('61')
  cleanup()

  await openApp(<WebhooksSection communityId="5" channelId="62" />)
  await screen.findByText('Kanca 100')
  await press('Yeni webhook')
  expect(screen.queryByRole('dialog')).toBeNull()
  // Moving one to another channel makes room, and takes it off this channel's list.
  vi.spyOn(api, 'patch').mockImplementation(async (_, body) => {
    webhooks = webhooks.map((webhook) => (webhook.id === '100' ? { ...webhook, ...(body as object) } : webhook))
    return webhooks[0] as never
  })
  await press("Kanca 100 webhook'unu düzenle")
  await userEvent.selectOptions(screen.getByRole('combobox'), '#genel')
  await press('Kaydet')
  await waitFor(() => expect(screen.queryByText('Kanca 100')).toBeNull())
  expect(api.patch).toHaveBeenCalledWith('/webhooks/100', { channelId: '61' })
  await press('Yeni webhook')
  expect(options()).toEqual([['#duyurular', false]])
  cleanup()

  await openApp(<WebhooksSection communityId="5" channelId="61" />)
  webhooks.push(hook('115', '62'))
  await press("Kanca 100 webhook'unu düzenle")
  await waitFor(() =>
    expect(options()).toEqual([
      ['#duyurular (dolu)', true],
      ['#genel', false],
    ]),
  )
})

test.each([
  [null, null, '#duyurular'],
  ['62', null, '#genel'],
  [null, '61', '#genel'],
])('with the rules in %s and greetings in %s, a new webhook begins with %s', async (rules, greetings, name) => {
  community = { rulesChannelId: rules, systemChannelId: greetings }
  await openApp(<WebhooksSection communityId="5" />)
  await press('Yeni webhook')
  expect(screen.getByRole<HTMLSelectElement>('combobox').selectedOptions[0]?.text).toBe(name)
})

test.each([
  [' ', 'required'],
  ['x'.repeat(81), 'tooLong'],
  [' AUTOMOD ', 'reserved'],
  ['SİSTEM', 'reserved'],
  ['SISTEM', 'reserved'],
  ['Sistem Bülteni', null],
])('the name %j: %s', (name, problem) => {
  expect(webhookNameProblem(name)).toBe(problem)
})

test('a save sends what was changed, and nothing else', () => {
  const plain = hook('1', '61')
  const pictured = { ...plain, avatarUrl: '/a.png' }
  const same = { name: ` ${plain.name} `, channelId: '61', avatar: null }
  const set = { kind: 'set', attachmentId: '7', preview: 'blob:1' } as const
  expect(webhookPatch(plain, same)).toEqual({})
  expect(webhookPatch(plain, { name: 'Yeni', channelId: '62', avatar: set })).toEqual({
    name: 'Yeni',
    channelId: '62',
    avatarAttachmentId: '7',
  })
  expect(webhookPatch(pictured, { ...same, avatar: { kind: 'remove' } })).toEqual({ avatarAttachmentId: null })
  expect(webhookPatch(plain, { ...same, avatar: { kind: 'remove' } })).toEqual({})
})
