/** Keeps the notification lists and the unread counts of every tab in step with the gateway. */

import type { Snowflake, UserNotification } from '@kelva/contract/records'
import type { QueryClient } from '@tanstack/react-query'
import { subscribeDispatch } from '../../core/gateway/gateway'
import {
  bumpUnreadCounts,
  flattenNotifications,
  insertNotificationInList,
  markReadInList,
  type NotificationCounts,
  type NotificationList,
  type NotificationReadSelector,
  notificationKeys,
  removeNotificationFromList,
  updateNotificationLists,
  useNotificationCountsStore,
} from '../../core/notifications/notifications'
import { useGatewayStore } from '../../core/realtime/store'

/** Takes the number that the realtime store has; true when it was another one. */
function takeUnreadNumber(): boolean {
  const { unreadNotifications: all } = useGatewayStore.getState()
  const { counts, set } = useNotificationCountsStore.getState()
  if (counts.all === all) return false
  set({ ...counts, all }, false)
  return true
}

const refreshLists = (cache: QueryClient) => void cache.invalidateQueries({ queryKey: notificationKeys.all })

/** The first answer of a list may have left the server before the session began: it is shown, and asked for once more. */
function refreshFirstAnswers(cache: QueryClient): void {
  for (const { queryKey, state, promise } of cache.getQueryCache().findAll({ queryKey: notificationKeys.all })) {
    if (state.data === undefined)
      promise?.then(
        () => cache.invalidateQueries({ queryKey, exact: true }),
        () => {},
      )
  }
}

function add(cache: QueryClient, notification: UserNotification): void {
  const lists = cache.getQueriesData<NotificationList>({ queryKey: notificationKeys.all })
  const isListed = lists.some(([, list]) => flattenNotifications(list).some(({ id }) => id === notification.id))
  updateNotificationLists(cache, (list, tab) => insertNotificationInList(list, notification, tab))
  const { counts, set } = useNotificationCountsStore.getState()
  set(isListed ? counts : bumpUnreadCounts(counts, notification), false)
  // A list that was asked for meanwhile has brought it already, most likely with counts that know of it.
  if (isListed) refreshLists(cache)
}

/** Returns the function that ends it. */
export function watchNotificationEvents(cache: QueryClient): () => void {
  // What came before this code was there has reached the realtime store only.
  if (takeUnreadNumber()) refreshLists(cache)

  return subscribeDispatch((event, data) => {
    switch (event) {
      case 'READY':
        takeUnreadNumber()
        refreshLists(cache)
        refreshFirstAnswers(cache)
        break
      case 'NOTIFICATION_CREATE':
        add(cache, data as UserNotification)
        break
      case 'NOTIFICATIONS_READ': {
        const { unread, ...selector } = data as NotificationReadSelector & { unread: NotificationCounts }
        updateNotificationLists(cache, (list) => markReadInList(list, selector))
        useNotificationCountsStore.getState().set(unread)
        break
      }
      case 'NOTIFICATION_DELETE': {
        const { id, unread } = data as { id: Snowflake; unread: NotificationCounts }
        updateNotificationLists(cache, (list) => removeNotificationFromList(list, id))
        useNotificationCountsStore.getState().set(unread)
      }
    }
  })
}
