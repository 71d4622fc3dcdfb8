/** The notification centre's data: unread counts, one paged list per tab, and the calls that mark them read. */

import type {
  NotificationCounts,
  NotificationReadSelector,
  NotificationSetting,
  Snowflake,
  UserNotification,
} from '@kelva/contract/records'
import { compareIdStrings } from '@kelva/contract/snowflake'
import { NOTIFICATION_TABS, type NotificationListTab } from '@kelva/contract/tables'
import { type InfiniteData, infiniteQueryOptions, type QueryClient, useInfiniteQuery } from '@tanstack/react-query'
import { changeGatewayState, useGatewayStore } from '../realtime/store'
import {
  clearUnreadCounts,
  dropUnreadCount,
  hasCounts,
  type UnreadNotifications,
} from '../realtime/unreadNotifications'
import { api, path } from '../server/api'
import { updateCachedData } from '../server/cachedData'

const LIST_FRESH_MS = 60_000
const PAGE_SIZE = 20

export interface NotificationPage {
  /** Newest first. */
  notifications: UserNotification[]
  next?: string | null
  unread: NotificationCounts
}

export type NotificationList = InfiniteData<NotificationPage, string | undefined>

export const notificationKeys = {
  all: ['notifications'] as const,
  list: (tab: NotificationListTab) => ['notifications', 'list', tab] as const,
}

// ── Counts ──────────────────────────────────────────────────────────────────────────────────────────────────────────

const unreadCounts = () => useGatewayStore.getState().unreadNotifications

export const changeUnreadCounts = (change: (counts: UnreadNotifications) => UnreadNotifications): void =>
  changeGatewayState((store) => store.set('unreadNotifications', change(store.state.unreadNotifications)))

/**
 * Call it before a request that answers with counts, and pass these to the function that it returns. Counts that an
 * event or another read has changed meanwhile are newer than the answer and stay.
 */
function expectCounts(): (unread: NotificationCounts) => void {
  const atRequest = unreadCounts()
  return (unread) =>
    changeUnreadCounts((counts) => {
      if (!hasCounts(unread)) return counts
      if (counts === atRequest || (!counts.isByTab && unread.all === counts.all)) return { ...unread, isByTab: true }
      if (counts.isByTab || atRequest.isByTab) return counts
      // Only this first answer tells the tabs apart; what has arrived since it left the server comes on top.
      const sums = NOTIFICATION_TABS.map((tab) => [tab, Math.max(0, unread[tab] + counts[tab] - atRequest[tab])])
      return { ...Object.fromEntries(sums), isByTab: true }
    })
}

// ── Lists. Every step gives back what it was given when nothing changes, and may run twice. ─────────────────────────

export function matchesReadSelector(notification: UserNotification, selector: NotificationReadSelector): boolean {
  const { ids, tab, upToId, readAt } = selector
  if (ids) return ids.includes(notification.id)
  if (tab && tab !== 'all' && tab !== notification.tab) return false
  if (upToId) return compareIdStrings(notification.id, upToId) <= 0
  // A list that was being loaded at that moment may contain newer ones.
  return !(Date.parse(notification.createdAt) > Date.parse(readAt))
}

export function mapNotificationPages<List extends NotificationList | undefined>(
  list: List,
  change: (notifications: UserNotification[]) => UserNotification[],
): List {
  if (!list) return list
  const pages = list.pages.map((page) => {
    const notifications = change(page.notifications)
    return notifications === page.notifications ? page : { ...page, notifications }
  })
  return pages.every((page, index) => page === list.pages[index]) ? list : { ...list, pages }
}

/** Adds a new notification to a tab's list, in its place. One that belongs to a page not yet loaded is left out. */
export function insertNotificationInList<List extends NotificationList | undefined>(
  list: List,
  notification: UserNotification,
  tab: NotificationListTab,
): List {
  const first = list?.pages[0]
  if (!list || !first || (tab !== 'all' && tab !== notification.tab)) return list
  if (list.pages.some((page) => page.notifications.some((held) => held.id === notification.id))) return list
  const older = first.notifications.findIndex((held) => compareIdStrings(held.id, notification.id) < 0)
  if (older < 0 && first.next) return list
  const place = older < 0 ? first.notifications.length : older
  const notifications = first.notifications.toSpliced(place, 0, notification)
  return { ...list, pages: list.pages.with(0, { ...first, notifications }) }
}

export function markReadInList<List extends NotificationList | undefined>(
  list: List,
  selector: NotificationReadSelector,
): List {
  const isNewlyRead = (notification: UserNotification) =>
    !notification.readAt && matchesReadSelector(notification, selector)
  return mapNotificationPages(list, (notifications) =>
    notifications.some(isNewlyRead)
      ? notifications.map((held) => (isNewlyRead(held) ? { ...held, readAt: selector.readAt } : held))
      : notifications,
  )
}

export function removeNotificationFromList<List extends NotificationList | undefined>(list: List, id: Snowflake): List {
  return mapNotificationPages(list, (notifications) =>
    notifications.some((held) => held.id === id) ? notifications.filter((held) => held.id !== id) : notifications,
  )
}

export function flattenNotifications(list: NotificationList | undefined): UserNotification[] {
  return list?.pages.flatMap((page) => page.notifications) ?? []
}

export function isMessageNotification(notification: UserNotification): boolean {
  const { type, message, channel } = notification
  return (type === 'MENTION' || type === 'REPLY') && !!message && !!channel
}

/** Addressed to the user in person, and not to a role or to everyone. Such a notification passes a channel's mute. */
export function isPersonalMention(notification: UserNotification): boolean {
  if (notification.type === 'REPLY') return true
  const { reason } = notification.extra ?? {}
  return notification.type === 'MENTION' && (!reason || reason === 'user' || reason === 'reply')
}

// ── Reads and calls ─────────────────────────────────────────────────────────────────────────────────────────────────

export async function fetchNotifications(
  tab: NotificationListTab,
  before?: string,
  signal?: AbortSignal,
): Promise<NotificationPage> {
  const takeCounts = expectCounts()
  const query = { tab, before, limit: PAGE_SIZE }
  const page = await api.get<NotificationPage>('/users/@me/notifications', { signal, query })
  takeCounts(page.unread)
  return page
}

export const notificationListQuery = (tab: NotificationListTab) =>
  infiniteQueryOptions({
    queryKey: notificationKeys.list(tab),
    queryFn: ({ signal, pageParam: before }) => fetchNotifications(tab, before, signal),
    initialPageParam: undefined as string | undefined,
    getNextPageParam: (page) => page.next || undefined,
    staleTime: LIST_FRESH_MS,
    // Without a network the list says so instead of loading until there is one.
    networkMode: 'always',
    refetchOnReconnect: true,
  })

export const useNotificationList = (tab: NotificationListTab, enabled = true) =>
  useInfiniteQuery({ ...notificationListQuery(tab), enabled })

/** Changes the cached list of every tab that has been loaded. */
export function updateNotificationLists(
  queryClient: QueryClient,
  change: (list: NotificationList, tab: NotificationListTab) => NotificationList,
): void {
  for (const tab of NOTIFICATION_TABS) {
    const filters = { queryKey: notificationKeys.list(tab), exact: true }
    updateCachedData<NotificationList>(queryClient, filters, (list) => change(list, tab))
  }
}

interface ReadAnswer {
  unread: NotificationCounts
}

/** A caller that had to wait, as for an answer being sent, may still hold the old record. */
function isReadMeanwhile(queryClient: QueryClient, { id }: UserNotification): boolean {
  const lists = queryClient.getQueriesData<NotificationList>({ queryKey: notificationKeys.all })
  return lists.some(([, list]) => flattenNotifications(list).some((held) => held.id === id && held.readAt))
}

export async function markNotificationRead(queryClient: QueryClient, notification: UserNotification): Promise<void> {
  if (notification.readAt || isReadMeanwhile(queryClient, notification)) return
  const selector = { ids: [notification.id], readAt: new Date().toISOString() }
  updateNotificationLists(queryClient, (list) => markReadInList(list, selector))
  changeUnreadCounts((counts) => dropUnreadCount(counts, notification))
  const takeCounts = expectCounts()
  const { unread } = await api.post<ReadAnswer>(path`/users/@me/notifications/${notification.id}/read`)
  takeCounts(unread)
}

/** Marks a tab read up to the newest notification that it shows; what arrived since stays unread. */
export async function markAllNotificationsRead(queryClient: QueryClient, tab: NotificationListTab): Promise<void> {
  const cached = queryClient.getQueryData<NotificationList>(notificationKeys.list(tab))
  const upToId = flattenNotifications(cached)[0]?.id
  const selector = { tab, upToId, readAt: new Date().toISOString() }
  updateNotificationLists(queryClient, (list) => markReadInList(list, selector))
  changeUnreadCounts((counts) => clearUnreadCounts(counts, tab))
  const takeCounts = expectCounts()
  // An absent identifier is not sent.
  const { unread } = await api.post<ReadAnswer>('/users/@me/notifications/read-all', { tab, upToId })
  takeCounts(unread)
}

/** Writes one notification setting into the realtime store; null takes it away. */
export function setLocalNotificationSetting(targetId: Snowflake, setting: NotificationSetting | null): void {
  changeGatewayState((change) => {
    if (setting) change.put('notificationSettings', targetId, setting)
    else change.remove('notificationSettings', targetId)
  })
}

/** Returns a target to its inherited level. */
export async function resetNotificationSetting(targetId: Snowflake): Promise<void> {
  const { notificationSettings, me } = useGatewayStore.getState()
  const previous = notificationSettings[targetId]
  setLocalNotificationSetting(targetId, null)
  try {
    await api.delete(path`/users/@me/notification-settings/${targetId}`)
  } catch (error) {
    // Whatever was set meanwhile is newer than what was remembered, and another account never had it.
    const now = useGatewayStore.getState()
    if (previous && !now.notificationSettings[targetId] && now.me?.id === me?.id) {
      setLocalNotificationSetting(targetId, previous)
    }
    throw error
  }
}
