/** Keeps the notification lists in step with the gateway. */

import type { UserNotification } from '@kelva/contract/records'
import type { QueryClient } from '@tanstack/react-query'
import { onEvents } from '../../core/gateway/gateway'
import {
  changeUnreadCounts,
  flattenNotifications,
  insertNotificationInList,
  markReadInList,
  type NotificationList,
  notificationKeys,
  removeNotificationFromList,
  updateNotificationLists,
} from '../../core/notifications/notifications'
import { dropUnreadCount } from '../../core/realtime/unreadNotifications'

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
  if (!isListed) return
  // A list that was asked for meanwhile has brought it already, most likely with counts that know of it.
  changeUnreadCounts((counts) => dropUnreadCount(counts, notification))
  refreshLists(cache)
}

/** Returns the function that ends it. */
export function watchNotificationEvents(cache: QueryClient): () => void {
  // A list may have missed what came before this code was there.
  refreshLists(cache)

  return onEvents({
    READY() {
      refreshLists(cache)
      refreshFirstAnswers(cache)
    },
    NOTIFICATION_CREATE: (notification) => add(cache, notification),
    NOTIFICATIONS_READ: (selector) => updateNotificationLists(cache, (list) => markReadInList(list, selector)),
    NOTIFICATION_DELETE: ({ id }) => updateNotificationLists(cache, (list) => removeNotificationFromList(list, id)),
  })
}
