import type { NotificationSetting, NotificationTab, NotificationType, UserNotification } from '@kelva/contract/records'
import { QueryClient } from '@tanstack/react-query'
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { userOf } from '../realtime/fixtures'
import { useGatewayStore } from '../realtime/store'
import { bumpUnreadCounts, clearUnreadCounts, NO_UNREAD } from '../realtime/unreadNotifications'
import { ApiError, api } from '../server/api'
import {
  changeUnreadCounts,
  flattenNotifications,
  insertNotificationInList,
  isPersonalMention,
  markAllNotificationsRead,
  markNotificationRead,
  markReadInList,
  type NotificationList,
  notificationKeys,
  removeNotificationFromList,
  resetNotificationSetting,
} from './notifications'

const NONE = { all: 0, mentions: 0, replies: 0, events: 0, system: 0 }
const unread = () => useGatewayStore.getState().unreadNotifications

const notification = (id: string, tab: NotificationTab = 'mentions', fields: Partial<UserNotification> = {}) =>
  ({ id, type: 'MENTION', tab, extra: {}, createdAt: '', readAt: null, ...fields }) as UserNotification

const list = (...pages: { ids: string[]; next?: string }[]): NotificationList => ({
  pages: pages.map(({ ids, next }) => ({ notifications: ids.map((id) => notification(id)), next, unread: NONE })),
  pageParams: pages.map(() => undefined),
})
const idsOf = (cached: NotificationList | undefined) => flattenNotifications(cached).map((held) => held.id)

beforeEach(() => useGatewayStore.getState().reset())

describe('a new notification', () => {
  test('replaces its number in the text once', () => {
    const before = list({ ids: ['12', '10'], next: 'x' }, { ids: ['9'] })
    const after = insertNotificationInList(before, notification('11'), 'all')
    expect(idsOf(after)).toEqual(['12', '11', '10', '9'])
    expect(insertNotificationInList(after, notification('11'), 'all')).toBe(after)
  })

  test('stays away from a page that is not loaded and from other tabs', () => {
    const paged = list({ ids: ['12'], next: 'x' })
    expect(insertNotificationInList(paged, notification('11'), 'all')).toBe(paged)
    expect(idsOf(insertNotificationInList(list({ ids: ['12'] }), notification('11'), 'all'))).toEqual(['12', '11'])
    expect(insertNotificationInList(paged, notification('13', 'system'), 'mentions')).toBe(paged)
  })
})

test('removing touches only the page that held it', () => {
  const before = list({ ids: ['12'] }, { ids: ['9', '8'] })
  const after = removeNotificationFromList(before, '9')
  expect(idsOf(after)).toEqual(['12', '8'])
  expect(after.pages[0]).toBe(before.pages[0])
  expect(removeNotificationFromList(before, '1')).toBe(before)
})

test('clearing a tab takes its share from the whole', () => {
  const counts = { all: 10, mentions: 4, replies: 3, events: 2, system: 1, isByTab: true }
  expect(clearUnreadCounts(counts, 'mentions')).toEqual({ ...counts, all: 6, mentions: 0 })
  expect(clearUnreadCounts(counts, 'all')).toEqual({ ...NONE, isByTab: true })
})

test('reading one marks it in every list at once, and the server has the last word on the counts', async () => {
  const client = new QueryClient()
  const fetchedAt = Date.now() - 50_000
  client.setQueryData(notificationKeys.list('all'), list({ ids: ['12', '11'] }), { updatedAt: fetchedAt })
  client.setQueryData(notificationKeys.list('mentions'), list({ ids: ['12'] }))
  changeUnreadCounts(() => ({ ...NONE, all: 2, mentions: 2, isByTab: true }))
  const post = vi.spyOn(api, 'post').mockResolvedValue({ unread: { ...NONE, all: 5, mentions: 5 } })

  const done = markNotificationRead(client, notification('12'))
  expect(unread()).toMatchObject({ all: 1, mentions: 1 })
  for (const tab of ['all', 'mentions'] as const) {
    expect(
      client.getQueryData<NotificationList>(notificationKeys.list(tab))!.pages[0]!.notifications[0]!.readAt,
    ).toBeTruthy()
  }
  expect(client.getQueryState(notificationKeys.list('all'))!.dataUpdatedAt).toBe(fetchedAt)
  await done
  expect(unread().all).toBe(5)

  await markNotificationRead(client, notification('12', 'mentions', { readAt: 'earlier' }))
  await markNotificationRead(client, notification('12'))
  expect(post).toHaveBeenCalledTimes(1)
})

test('an answer does not undo changes of the counts that are newer than its request', async () => {
  changeUnreadCounts(() => ({ ...NONE, all: 3, mentions: 3, isByTab: true }))
  const answers: ((unread: number) => void)[] = []
  vi.spyOn(api, 'post').mockImplementation(
    () => new Promise((resolve) => answers.push((all) => resolve({ unread: { ...NONE, all, mentions: all } }))),
  )
  const reads = ['12', '11'].map((id) => markNotificationRead(new QueryClient(), notification(id)))
  answers[1]!(1)
  answers[0]!(2)
  await Promise.all(reads)
  expect(unread().all).toBe(1)
})

test('the first counts tell the tabs apart, and take along what came while they were on their way', async () => {
  changeUnreadCounts(() => ({ ...NO_UNREAD, all: 2 }))
  let answer = (_: unknown) => {}
  vi.spyOn(api, 'post').mockReturnValue(new Promise((resolve) => (answer = resolve)))
  const done = markNotificationRead(new QueryClient(), notification('12'))
  changeUnreadCounts((counts) => bumpUnreadCounts(counts, notification('13')))
  answer({ unread: { ...NONE, all: 1, mentions: 1 } })
  await done
  expect(unread()).toEqual({ ...NONE, all: 2, mentions: 2, isByTab: true })
})

test('a tab that was read before its list had come leaves newer notifications unread', () => {
  const at = (id: string, createdAt: string) => notification(id, 'mentions', { createdAt })
  const page = [at('12', '2027-01-05T12:00:02Z'), at('11', '2027-01-05T12:00:00Z')]
  const late = { pages: [{ notifications: page, unread: NONE }], pageParams: [undefined] }
  const read = markReadInList(late, { tab: 'all', readAt: '2027-01-05T12:00:01.000Z' })
  expect(flattenNotifications(read).map((held) => !!held.readAt)).toEqual([false, true])
})

test('reading a tab stops at the newest notification that it shows', async () => {
  const client = new QueryClient()
  client.setQueryData(notificationKeys.list('mentions'), list({ ids: ['12', '11'] }))
  client.setQueryData(notificationKeys.list('all'), list({ ids: ['13', '12'] }))
  const post = vi.spyOn(api, 'post').mockResolvedValue({ unread: NONE })
  await markAllNotificationsRead(client, 'mentions')
  expect(post).toHaveBeenCalledWith('/users/@me/notifications/read-all', { tab: 'mentions', upToId: '12' })
  const all = flattenNotifications(client.getQueryData(notificationKeys.list('all')))
  expect(all.map((held) => !!held.readAt)).toEqual([false, true])
})

test.each<[type: NotificationType, reason: string | undefined, personal: boolean]>([
  ['MENTION', undefined, true],
  ['MENTION', 'user', true],
  ['MENTION', 'role', false],
  ['REPLY', 'role', true],
  ['DM', undefined, false],
])('a %s for the reason %s is personal: %s', (type, reason, personal) => {
  expect(isPersonalMention(notification('1', 'mentions', { type, extra: { reason } }))).toBe(personal)
})

test('a setting whose reset fails is the same as before', async () => {
  const setting = { targetId: '5', muted: true } as NotificationSetting
  useGatewayStore.setState({ notificationSettings: { 5: setting } })
  vi.spyOn(api, 'delete').mockRejectedValue(new ApiError(500, 'X', ''))
  const reset = resetNotificationSetting('5')
  expect(useGatewayStore.getState().notificationSettings['5']).toBeUndefined()
  await expect(reset).rejects.toBeInstanceOf(ApiError)
  expect(useGatewayStore.getState().notificationSettings['5']).toBe(setting)

  const late = resetNotificationSetting('5')
  useGatewayStore.setState({ me: userOf('2') })
  await expect(late).rejects.toBeInstanceOf(ApiError)
  expect(useGatewayStore.getState().notificationSettings['5']).toBeUndefined()
})
