/** Updates the notification lists by gateway events. */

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

/** The first answer of a list may be older than the session: it is shown, and requested again. */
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
  // A list that was requested meanwhile contains it already, and its counts most likely include it.
  changeUnreadCounts((counts) => dropUnreadCount(counts, notification))
  refreshLists(cache)
}

/** Returns the function that ends it. */
export function watchNotificationEvents(cache: QueryClient): () => void {
  // A list may lack what came before this code was loaded.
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
