/** Keeps the notification lists and the unread counts of every tab in step with the gateway. */

import type { UserNotification } from '@kelva/contract/records'
import type { QueryClient } from '@tanstack/react-query'
import { onEvents } from '../../core/gateway/gateway'
import {
  bumpUnreadCounts,
  flattenNotifications,
  insertNotificationInList,
  markReadInList,
  type NotificationList,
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

  return onEvents({
    READY() {
      takeUnreadNumber()
      refreshLists(cache)
      refreshFirstAnswers(cache)
    },
    NOTIFICATION_CREATE: (notification) => add(cache, notification),
    NOTIFICATIONS_READ({ unread, ...selector }) {
      updateNotificationLists(cache, (list) => markReadInList(list, selector))
      useNotificationCountsStore.getState().set(unread)
    },
    NOTIFICATION_DELETE({ id, unread }) {
      updateNotificationLists(cache, (list) => removeNotificationFromList(list, id))
      useNotificationCountsStore.getState().set(unread)
    },
  })
}
