/** What was read or answered where it has happened is no news in the bell any more. */

import type { UserNotification } from '@kelva/contract/records'
import { compareIdStrings } from '@kelva/contract/snowflake'
import type { QueryClient } from '@tanstack/react-query'
import { gateway, onEvents } from '../../core/gateway/gateway'
import {
  flattenNotifications,
  isMessageNotification,
  markNotificationRead,
  type NotificationList,
  notificationKeys,
  notificationListQuery,
} from '../../core/notifications/notifications'
import { useGatewayStore } from '../../core/realtime/store'

function isMessageRead(notification: UserNotification): boolean {
  const { channel, message } = notification
  if (!channel || !message || !isMessageNotification(notification)) return false
  const lastRead = useGatewayStore.getState().readStates[channel.id]?.lastReadMessageId
  return !!lastRead && compareIdStrings(lastRead, message.id) >= 0
}

/** Returns the function that ends it. */
export function readAlong(cache: QueryClient): () => void {
  async function read(isDone: (notification: UserNotification) => boolean): Promise<void> {
    // Every tab hears of it; one of them acts.
    if (!gateway.isLeader || useGatewayStore.getState().unreadNotifications.all === 0) return
    try {
      const list =
        cache.getQueryData<NotificationList>(notificationKeys.list('all')) ??
        (await cache.fetchInfiniteQuery(notificationListQuery('all')))
      const done = flattenNotifications(list).filter((notification) => !notification.readAt && isDone(notification))
      await Promise.all(done.map((notification) => markNotificationRead(cache, notification)))
    } catch {
      // The bell still offers them, as it would have without this.
    }
  }
  const readRequestOf = (userId: string) =>
    void read(({ type, actor }) => type === 'FRIEND_REQUEST' && actor?.id === userId)

  return onEvents({
    MESSAGE_ACK: ({ channelId }) =>
      void read((notification) => notification.channel?.id === channelId && isMessageRead(notification)),
    // The message may have been read before the bell has heard of it.
    NOTIFICATION_CREATE: (notification) => {
      if (isMessageRead(notification)) void read(({ id }) => id === notification.id)
    },
    RELATIONSHIP_ADD: ({ type, user }) => {
      if (type !== 'PENDING_IN') readRequestOf(user.id)
    },
    RELATIONSHIP_REMOVE: ({ userId }) => readRequestOf(userId),
  })
}
