import type { NotificationSetting, ReadyPayload, Relationship, UserNotification } from '@kelva/contract/records'
import { DEFAULT_NOTIFICATION_PREFS, type NotificationPrefs, QUIET_HOURS_DEFAULT } from '@kelva/contract/userSettings'
import { act, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeEach, expect, test, vi } from 'vitest'
import { applySession } from '../../core/account/session'
import { openNotificationSettings } from '../../core/frame/shellStores'
import { gateway, handleDispatch } from '../../core/gateway/gateway'
import { playNotificationSound } from '../../core/notifications/chimes'
import { changeUnreadCounts, type NotificationList, notificationKeys } from '../../core/notifications/notifications'
import {
  type SystemNotification,
  type SystemNotificationPermission,
  setNotificationBackend,
  useNotifyPromptStore,
} from '../../core/notifications/systemNotifications'
import {
  channelOf,
  communityOf,
  conversationOf,
  ME,
  partialEvent,
  readyOf,
  settingsOf,
  userOf,
} from '../../core/realtime/fixtures'
import { useMutedUsersStore } from '../../core/realtime/mutedUsers'
import { useGatewayStore } from '../../core/realtime/store'
import { ApiError, api } from '../../core/server/api'
import { queryClient } from '../../core/server/queryClient'
import { openApp } from '../../shell/testApp'
import { NotificationsHost } from './NotificationsHost'

vi.mock('../../core/notifications/chimes', () => ({ playNotificationSound: vi.fn() }))

const ece = userOf('2', { displayName: 'Ece' })
const can = userOf('3', { displayName: 'Can' })
const pixel = { id: '5', name: 'Pixel', iconUrl: null, iconArt: null }
const chat = { id: '51', type: 'TEXT', name: 'sohbet' } as const

let shown: SystemNotification[] = []
let badge = 0
let isLeader = true
let permission: SystemNotificationPermission = 'granted'

beforeEach(() => {
  shown = []
  isLeader = true
  permission = 'granted'
  useMutedUsersStore.setState({ ids: [] })
  queryClient.clear()
  applySession({ accessToken: 'token', user: ME })
  vi.spyOn(gateway, 'isLeader', 'get').mockImplementation(() => isLeader)
  setNotificationBackend({
    permission: () => permission,
    requestPermission: async () => permission,
    show: (notification) => void shown.push(notification),
    setBadge: (count) => {
      badge = count
    },
  })
})

/** The loaded page: Ada talks with Ece, and in a group with Ece and Can. */
async function openPage(fields: Partial<ReadyPayload> = {}, prefs: Partial<NotificationPrefs> = {}) {
  const sounds = { ...DEFAULT_NOTIFICATION_PREFS.sounds, message: true }
  const notifications = { ...DEFAULT_NOTIFICATION_PREFS, sounds, ...prefs }
  handleDispatch(
    'READY',
    readyOf({
      settings: settingsOf({ notifications }),
      users: [ece, can],
      privateChannels: [conversationOf('90', [ece]), conversationOf('91', [ece, can], { type: 'GROUP_DM' })],
      communities: [communityOf('5', { channels: [channelOf('5', '51')] })],
      ...fields,
    }),
  )
  const app = await openApp(<NotificationsHost />)
  vi.mocked(playNotificationSound).mockClear()
  return app
}

let lastId = 900
const message = (fields: object = {}) => {
  lastId += 1
  const empty = { content: 'selam', attachments: [], poll: null, flags: 0, type: 'DEFAULT', communityId: null }
  return { ...empty, id: `${lastId}`, channelId: '90', author: ece, ...fields }
}
const notification = (fields: Partial<UserNotification> = {}): UserNotification => {
  lastId += 1
  const call = { type: 'MENTION', tab: 'mentions', actor: ece, community: pixel, channel: chat } as const
  const rest = { message: { id: '77', preview: 'bak' }, extra: {}, createdAt: '', readAt: null }
  return { ...call, ...rest, id: `${lastId}`, ...fields }
}
const hear = (event: string, data: unknown) => act(async () => handleDispatch(...partialEvent(event, data)))
const chimes = () => vi.mocked(playNotificationSound).mock.calls.map(([chime]) => chime)

test.each<[what: string, event: string, data: object, title: string, body: string, path: string]>([
  ['a mention', 'NOTIFICATION_CREATE', notification(), 'Ece senden bahsetti · #sohbet · Pixel', 'bak', '/c/5/51/77'],
  [
    'a reply in a conversation',
    'NOTIFICATION_CREATE',
    notification({ type: 'REPLY', actor: null, community: null, channel: { ...chat, name: '' } }),
    'Biri yanıt verdi',
    'bak',
    '/messages/51',
  ],
  [
    'an event that starts soon',
    'NOTIFICATION_CREATE',
    notification({ type: 'EVENT_STARTING', event: { id: '7', name: 'Film gecesi', location: null } }),
    'Film gecesi',
    '15 dakika içinde başlıyor · Pixel',
    '/c/5/events/7',
  ],
  ['a message', 'MESSAGE_CREATE', message({ content: '**selam** <@3>' }), 'Ece', 'selam @Can', '/messages/90'],
  [
    'files in a group',
    'MESSAGE_CREATE',
    message({ channelId: '91', content: '', attachments: [{}, {}] }),
    'Ece · Ece, Can',
    '2 dosya gönderdi',
    '/messages/91',
  ],
  [
    'a call',
    'CALL_CREATE',
    { channelId: '90', startedBy: '2', ringing: ['1'], voiceStates: [] },
    'Ece seni arıyor',
    'Sesli arama',
    '/messages/90',
  ],
])('%s shows what has happened and opens it', async (_, event, data, title, body, path) => {
  const { address } = await openPage()
  await hear(event, data)
  expect(shown).toMatchObject([{ title, body }])
  await act(async () => shown[0]?.onClick?.())
  expect(address()).toBe(path)
})

test('a call is also announced right after a message from the same conversation', async () => {
  await openPage()
  await hear('MESSAGE_CREATE', message())
  await hear('CALL_CREATE', { channelId: '90', startedBy: '2', ringing: ['1'], voiceStates: [] })
  expect(shown.map(({ title }) => title)).toEqual(['Ece', 'Ece seni arıyor'])
  expect(new Set(shown.map(({ tag }) => tag)).size).toBe(2)
})

test('what came before this code is announced, unless it was read or has ended meanwhile', async () => {
  handleDispatch('READY', readyOf({ privateChannels: [conversationOf('90', [ece]), conversationOf('92', [can])] }))
  const tell = (event: string, data: unknown) => handleDispatch(...partialEvent(event, data))
  const read = message({ channelId: '92', author: can })
  tell('MESSAGE_CREATE', read)
  tell('MESSAGE_ACK', { channelId: '92', lastReadMessageId: read.id, mentionCount: 0 })
  tell('MESSAGE_CREATE', message())
  tell('CALL_CREATE', { channelId: '90', startedBy: '2', ringing: ['1'], voiceStates: [] })
  tell('CALL_DELETE', { channelId: '90' })
  await openApp(<NotificationsHost />)
  expect(shown.map(({ title }) => title)).toEqual(['Ece'])
})

test('only the tab with the connection shows notifications', async () => {
  await openPage()
  isLeader = false
  await hear('MESSAGE_CREATE', message())
  await hear('NOTIFICATION_CREATE', notification())
  expect([shown, chimes()]).toEqual([[], []])
  isLeader = true
  await hear('MESSAGE_CREATE', message())
  expect([shown.length, chimes()]).toEqual([1, ['message']])
})

test.each<[what: string, event: string, data: object]>([
  ['one’s own message', 'MESSAGE_CREATE', message({ author: ME })],
  ['a message of the system', 'MESSAGE_CREATE', message({ type: 'SYSTEM_CALL' })],
  ['a message sent silently', 'MESSAGE_CREATE', message({ flags: 16 })],
  ['a message to a channel', 'MESSAGE_CREATE', message({ channelId: '51', communityId: '5' })],
  ['somebody blocked, in a group', 'MESSAGE_CREATE', message({ channelId: '91', author: can })],
  ['a call of somebody blocked', 'CALL_CREATE', { channelId: '91', startedBy: '3', ringing: ['1'], voiceStates: [] }],
  ['a call that rings others', 'CALL_CREATE', { channelId: '91', startedBy: '2', ringing: ['3'], voiceStates: [] }],
  ['what was read already', 'NOTIFICATION_CREATE', notification({ readAt: 'now' })],
  ['a friend request', 'NOTIFICATION_CREATE', notification({ type: 'FRIEND_REQUEST' })],
])('there is no notification of %s', async (_, event, data) => {
  const blocked = { user: can, type: 'BLOCKED', since: '' } as Relationship
  await openPage({ relationships: [blocked] })
  await hear(event, data)
  expect([shown, chimes()]).toEqual([[], []])
})

test('the first message of a stranger is announced once their conversation is loaded', async () => {
  await openPage()
  let answer = (_: unknown) => {}
  vi.spyOn(api, 'get').mockImplementation(() => new Promise((resolve) => (answer = resolve as typeof answer)))
  await hear('MESSAGE_CREATE', message({ channelId: '92', author: can }))
  expect(shown).toEqual([])
  await act(async () => answer(conversationOf('92', [can])))
  expect(shown).toMatchObject([{ title: 'Can', body: 'selam' }])
})

test('quiet statuses and settings are respected', async () => {
  const around = { ...QUIET_HOURS_DEFAULT, enabled: true, start: '00:00', end: '23:59', friendsBypass: true }
  vi.useFakeTimers({ toFake: ['Date'], now: Date.parse('2027-01-05T12:00:00Z') })
  const friend = { user: ece, type: 'FRIEND', since: '' } as Relationship
  await openPage({ relationships: [friend] }, { quietHours: around })
  await hear('MESSAGE_CREATE', message({ channelId: '91', author: can }))
  await hear('NOTIFICATION_CREATE', notification())
  expect([shown, chimes()]).toEqual([[], []])
  await hear('MESSAGE_CREATE', message())
  expect([shown.length, chimes()]).toEqual([1, ['message']])

  vi.setSystemTime(Date.now() + 60_000)
  // Chosen on another device.
  await hear('PRESENCE_UPDATE', { userId: ME.id, status: 'dnd', activities: [], customStatus: null })
  await hear('MESSAGE_CREATE', message())
  await hear('PRESENCE_UPDATE', { userId: ME.id, status: 'online', activities: [], customStatus: null })
  useMutedUsersStore.setState({ ids: [ece.id] })
  await hear('MESSAGE_CREATE', message())
  expect([shown.length, chimes()]).toEqual([1, ['message']])
  vi.useRealTimers()
})

test('a mute around a thread silences everything except personal messages', async () => {
  const muted = { targetId: '51', level: 'INHERIT', muted: true, muteUntil: null } as NotificationSetting
  await openPage({ notificationSettings: [muted] })
  const thread = { id: '52', type: 'THREAD_PUBLIC', name: 'konu', parentId: '51' } as const
  await hear('NOTIFICATION_CREATE', notification({ channel: thread, extra: { reason: 'everyone' } }))
  expect([shown, chimes()]).toEqual([[], []])
  await hear('NOTIFICATION_CREATE', notification({ extra: { reason: 'user' } }))
  expect([shown.length, chimes()]).toEqual([1, ['mention']])
})

test('the permission is requested once a notification was not shown only because it is missing', async () => {
  const quiet = { targetId: '5', level: 'NONE' } as NotificationSetting
  await openPage({ notificationSettings: [quiet] })
  permission = 'default'
  const isWanted = () => useNotifyPromptStore.getState().wanted
  await hear('NOTIFICATION_CREATE', notification())
  expect(isWanted()).toBe(false)
  await hear('MESSAGE_CREATE', message())
  expect([shown, isWanted()]).toEqual([[], true])
})

test('the badge counts unread mentions, while it is wanted and the page exists', async () => {
  const readStates = [
    { channelId: '51', lastReadMessageId: null, mentionCount: 2 },
    { channelId: '90', lastReadMessageId: null, mentionCount: 1 },
    { channelId: '404', lastReadMessageId: null, mentionCount: 7 },
  ]
  await openPage({ readStates })
  expect(badge).toBe(3)
  await hear('MESSAGE_ACK', { channelId: '51', lastReadMessageId: '9', mentionCount: 0 })
  expect(badge).toBe(1)
  await hear(
    'USER_SETTINGS_UPDATE',
    settingsOf({ notifications: { ...DEFAULT_NOTIFICATION_PREFS, unreadBadge: false } }),
  )
  expect(badge).toBe(0)
})

const unreadNumber = () => useGatewayStore.getState().unreadNotifications.all
const unread = (all: number) => ({ all, mentions: all, replies: 0, events: 0, system: 0 })

test('earlier unread notifications are included, and each new one counts once', async () => {
  vi.spyOn(api, 'get').mockRejectedValue(new ApiError(0, 'NETWORK', ''))
  await openPage({ unreadNotifications: 6 })
  await hear('NOTIFICATION_CREATE', notification())
  expect(unreadNumber()).toBe(7)

  // The list was requested just before the event came.
  const early = notification()
  const list: NotificationList = { pages: [{ notifications: [early], unread: unread(8) }], pageParams: [undefined] }
  queryClient.setQueryData(notificationKeys.list('all'), list)
  changeUnreadCounts(() => ({ ...unread(8), isByTab: true }))
  await hear('NOTIFICATION_CREATE', early)
  expect(unreadNumber()).toBe(8)

  await hear('NOTIFICATIONS_READ', { ids: [early.id], readAt: 'now', unread: unread(7) })
  const cached = queryClient.getQueryData<NotificationList>(notificationKeys.list('all'))
  expect([cached?.pages[0]?.notifications[0]?.readAt, unreadNumber()]).toEqual(['now', 7])

  await hear('READY', readyOf({ unreadNotifications: 2 }))
  expect(unreadNumber()).toBe(2)
  expect(queryClient.getQueryState(notificationKeys.list('all'))?.isInvalidated).toBe(true)
})

test('messages that were read or answered in their channel disappear from the bell', async () => {
  const mention = notification({ message: { id: '77', preview: 'bak' } })
  const later = notification({ message: { id: '79', preview: 'sonra' } })
  const request = notification({ type: 'FRIEND_REQUEST', actor: can, channel: null, message: null })
  const entrance = notification({ channel: { ...chat, id: '90' } })
  // The bell's list contains only the first page.
  const pages: Record<string, object> = {
    first: { notifications: [request, later], next: later.id, unread: unread(4) },
    [later.id]: { notifications: [entrance, mention], next: null, unread: unread(4) },
  }
  vi.spyOn(api, 'get').mockImplementation(async (_, options) => pages[String(options?.query?.before ?? 'first')])
  const post = vi.spyOn(api, 'post').mockImplementation(async () => ({ unread: unread(4 - post.mock.calls.length) }))
  // Read before the code that updates the bell was loaded.
  const readStates = [{ channelId: '90', lastReadMessageId: '77', mentionCount: 0 }]
  await openPage({ unreadNotifications: 4, readStates })
  await waitFor(() => expect(unreadNumber()).toBe(3))

  await hear('MESSAGE_ACK', { channelId: '51', lastReadMessageId: '78', mentionCount: 1 })
  await waitFor(() => expect(unreadNumber()).toBe(2))
  await hear('RELATIONSHIP_ADD', { user: can, type: 'FRIEND', since: '' })
  await waitFor(() => expect(unreadNumber()).toBe(1))
  const read = [entrance, mention, request].map(({ id }) => `/users/@me/notifications/${id}/read`)
  expect(post.mock.calls.map(([address]) => String(address))).toEqual(read)
})

test('a first list that was requested before the session began is requested again', async () => {
  await openPage()
  const queryKey = notificationKeys.list('all')
  let answer = (_: NotificationList) => {}
  const queryFn = () => new Promise<NotificationList>((resolve) => (answer = resolve))
  const first = queryClient.fetchQuery({ queryKey, queryFn })
  await hear('READY', readyOf())
  await act(async () => answer({ pages: [], pageParams: [] }))
  await first
  expect(queryClient.getQueryState(queryKey)?.isInvalidated).toBe(true)
})

test('a mute for some hours becomes permanent in one step', async () => {
  const muteUntil = new Date(Date.now() + 3_600_000).toISOString()
  const muted = {
    targetId: '51',
    scope: 'CHANNEL',
    communityId: '5',
    level: 'INHERIT',
    muted: true,
    muteUntil,
  } as const
  const rest = { suppressEveryone: false, suppressRoles: false, mobilePush: true }
  const put = vi.spyOn(api, 'put').mockResolvedValue({ ...muted, ...rest, muteUntil: null })
  await openPage({ notificationSettings: [{ ...muted, ...rest }] })
  act(() => openNotificationSettings({ kind: 'channel', channelId: '51', communityId: '5' }))
  const duration = await screen.findByRole<HTMLSelectElement>('combobox')
  expect(duration.selectedOptions[0]!.textContent).toContain('kaldı')
  await userEvent.selectOptions(duration, 'Ben açana kadar')
  expect(put).toHaveBeenCalledExactlyOnceWith(expect.any(String), { scope: 'CHANNEL', muteMinutes: null })
  expect(useGatewayStore.getState().notificationSettings['51']?.muteUntil).toBeNull()
})
