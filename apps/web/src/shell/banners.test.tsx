import type { PlatformAnnouncement } from '@kelva/contract/platformConfig'
import { act, fireEvent, screen } from '@testing-library/react'
import { beforeEach, expect, test, vi } from 'vitest'
import { applySession } from '../core/account/session'
import { startRolePreview } from '../core/communities/rolePreview'
import { gateway, handleDispatch } from '../core/gateway/gateway'
import {
  type SystemNotificationPermission,
  setNotificationBackend,
  useNotifyPromptStore,
} from '../core/notifications/systemNotifications'
import {
  channelOf,
  communityOf,
  ME,
  memberOf,
  partialEvent,
  readyOf,
  roleOf,
  settingsOf,
  userOf,
} from '../core/realtime/fixtures'
import { type GatewayState, useGatewayStore } from '../core/realtime/store'
import { applyPlatformConfig } from '../core/server/platformConfig'
import { ensureNamespaces, setLanguage } from '../core/texts/i18n'
import { AnnouncementBanner } from './AnnouncementBanner'
import { ConnectionBanner } from './ConnectionBanner'
import { LiveAnnouncer } from './LiveAnnouncer'
import { NotificationPermissionBanner } from './NotificationPermissionBanner'
import { RolePreviewBanner } from './RolePreviewBanner'
import { openApp } from './testApp'

beforeEach(() => {
  vi.spyOn(window, 'fetch').mockRejectedValue(new TypeError('offline'))
  applySession({ accessToken: 'token', user: ME })
  useGatewayStore.getState().reset()
})

test('the banner tells of a lost connection, not of the first one being made', async () => {
  const retry = vi.spyOn(gateway, 'retry').mockReturnValue(undefined)
  const set = (state: Partial<GatewayState>) => act(async () => useGatewayStore.setState(state))
  await openApp(<ConnectionBanner />)
  await set({ connection: 'connecting' })
  expect(screen.queryByRole('status')).toBeNull()
  await set({ ready: true })
  screen.getByText('Bağlanılıyor…')
  expect(screen.queryByRole('button')).toBeNull()
  await set({ connection: 'disconnected' })
  fireEvent.click(screen.getByRole('button', { name: 'Tekrar dene' }))
  expect(retry).toHaveBeenCalled()
})

test('a hidden announcement returns when it says something else, and a danger cannot be hidden', async () => {
  const announce = (tone: PlatformAnnouncement['tone'], en: string) =>
    act(async () => applyPlatformConfig({ announcement: { tone, message: { tr: 'Bakım var', en } } }))
  const hideButton = () => screen.queryByRole('button', { name: 'Duyuruyu gizle' })

  await announce('info', '')
  await openApp(<AnnouncementBanner />)
  fireEvent.click(hideButton()!)
  expect(screen.queryByText('Bakım var')).toBeNull()
  await announce('info', 'Maintenance')
  screen.getByText('Bakım var')
  await announce('danger', '')
  screen.getByText('Bakım var')
  expect(hideButton()).toBeNull()

  await act(() => setLanguage('en'))
  screen.getByText('Bakım var')
  await act(() => setLanguage('tr'))
})

test('a role preview names its roles and follows the choice of them', async () => {
  const roles = [roleOf('5', { isEveryone: true, name: '@everyone' }), roleOf('6', { name: 'Çaylak' })]
  handleDispatch('READY', readyOf({ communities: [communityOf('5', { roles })] }))
  startRolePreview('5', ['6'])
  await openApp(<RolePreviewBanner communityId="5" />)
  await screen.findByText(/^Çaylak rolü olarak/)
  await act(async () => startRolePreview('5', []))
  screen.getByText(/^@everyone rolü olarak/)
  fireEvent.click(screen.getByRole('button', { name: 'Önizlemeden çık' }))
  expect(useGatewayStore.getState().rolePreview).toBeNull()
})

test('new messages of others in the open channel are spoken, also when they say the same twice', async () => {
  const settings = settingsOf()
  settings.accessibility = { ...settings.accessibility, announceMessages: true }
  const roles = [roleOf('6', { name: 'Çaylak' })]
  const community = communityOf('5', { channels: [channelOf('5', '51')], member: memberOf('5', ME), roles })
  handleDispatch('READY', readyOf({ settings, communities: [community] }))
  await openApp(<LiveAnnouncer />, '/c/5/51/threads/9')

  const ece = userOf('2', { displayName: 'Ece' })
  const message = { id: '900', type: 'DEFAULT', channelId: '51', communityId: '5', author: ece, content: '' }
  const say = async (fields: object) => {
    await act(async () => handleDispatch(...partialEvent('MESSAGE_CREATE', { ...message, ...fields })))
    return screen.getByRole('status').textContent
  }
  expect(await say({ author: ME })).toBe('')
  expect(await say({ type: 'SYSTEM_PIN' })).toBe('')
  expect(await say({ channelId: '52' })).toBe('')
  expect(await say({ content: '**selam** <@1>\n<@&6> ||katil||' })).toBe('Ece: selam @Ada @Çaylak gizli metin')
  expect(await say({})).toBe('Ece: bir dosya gönderdi')
  expect(await say({})).toBe('Ece: bir dosya gönderdi\u200B')
  expect(await say({})).toBe('Ece: bir dosya gönderdi')

  act(() => handleDispatch('CHANNEL_UPDATE', channelOf('5', '51', { nsfw: true })))
  expect(await say({ content: 'yalnızca yetişkinlere' })).toBe('Ece: bir dosya gönderdi')
})

test('system notifications are asked for when one was held back, until the person decides or puts it off', async () => {
  let permission: SystemNotificationPermission = 'default'
  const backend = { permission: () => permission, requestPermission: async () => permission, show() {}, setBadge() {} }
  const question = () => screen.queryByText('Masaüstü bildirimlerini aç.')
  setNotificationBackend(backend)
  await ensureNamespaces(['notifications'])
  await openApp(<NotificationPermissionBanner />)
  expect(question()).toBeNull()
  act(() => useNotifyPromptStore.getState().want())
  expect(question()).not.toBeNull()

  permission = 'denied'
  await act(async () => fireEvent.click(screen.getByRole('button', { name: 'Aç' })))
  expect(question()).toBeNull()

  permission = 'default'
  act(() => setNotificationBackend(backend))
  fireEvent.click(screen.getByRole('button', { name: 'Şimdi değil' }))
  expect(question()).toBeNull()
})
