/** Removes notifications from the bell whose messages were read or answered in their channel. */

import type { Snowflake, UserNotification } from '@kelva/contract/records'
import { compareIdStrings } from '@kelva/contract/snowflake'
import type { QueryClient } from '@tanstack/react-query'
import { gateway, onEvents } from '../../core/gateway/gateway'
import {
  fetchNotifications,
  isMessageNotification,
  markNotificationRead,
  matchesReadSelector,
} from '../../core/notifications/notifications'
import { useGatewayStore } from '../../core/realtime/store'

/** Older unread notifications stay in the bell until they are read there. */
const MAX_PAGES = 10
/** A busy channel may have more notifications than the server accepts at once. */
const PARALLEL_READS = 10

const unreadCount = () => useGatewayStore.getState().unreadNotifications.all

export function isRead(channelId: Snowflake, messageId: Snowflake): boolean {
  const lastRead = useGatewayStore.getState().readStates[channelId]?.lastReadMessageId
  return !!lastRead && compareIdStrings(lastRead, messageId) >= 0
}

export function isMessageRead(notification: UserNotification): boolean {
  const { channel, message } = notification
  return !!channel && !!message && isMessageNotification(notification) && isRead(channel.id, message.id)
}

async function fetchUnread(): Promise<UserNotification[]> {
  const unread: UserNotification[] = []
  let before: string | null | undefined
  for (let count = 0; count < MAX_PAGES; count++) {
    const page = await fetchNotifications('all', before ?? undefined)
    unread.push(...page.notifications.filter(({ readAt }) => !readAt))
    before = page.next
    if (!before || unread.length >= page.unread.all) break
  }
  return unread
}

/** Returns the function that ends it. */
export function readAlong(cache: QueryClient): () => void {
  /** Loaded when something is read, once in a session: the bell's own list does not go back so far. */
  let unread: Promise<UserNotification[]> | null = null

  const change = (step: (notifications: UserNotification[]) => UserNotification[]) => {
    unread &&= unread.then(step)
  }

  async function read(isDone: (notification: UserNotification) => boolean): Promise<void> {
    // Every tab gets the event; only one of them acts.
    if (!gateway.isLeader || unreadCount() === 0) return
    try {
      unread ??= fetchUnread().catch(() => {
        unread = null
        return []
      })
      const done = (await unread).filter(isDone)
      // Before the answer, since the next message may be read meanwhile.
      change((notifications) => notifications.filter((notification) => !done.includes(notification)))
      for (let next = 0; next < done.length; next += PARALLEL_READS) {
        const some = done.slice(next, next + PARALLEL_READS)
        await Promise.all(some.map((notification) => markNotificationRead(cache, notification)))
      }
    } catch {
      // The notifications stay in the bell, where the user can still read them.
      unread = null
    }
  }
  const readRequestOf = (userId: string) =>
    void read(({ type, actor }) => type === 'FRIEND_REQUEST' && actor?.id === userId)

  // The first conversation may have been read before this code was loaded.
  void read(isMessageRead)
  return onEvents({
    READY() {
      unread = null
      void read(isMessageRead)
    },
    MESSAGE_ACK: ({ channelId }) =>
      void read((notification) => notification.channel?.id === channelId && isMessageRead(notification)),
    NOTIFICATION_CREATE(notification) {
      change((notifications) => [...notifications.filter(({ id }) => id !== notification.id), notification])
      // The message may have been read before the notification arrived.
      if (isMessageRead(notification)) void read(({ id }) => id === notification.id)
    },
    NOTIFICATIONS_READ: (selector) =>
      change((notifications) => notifications.filter((notification) => !matchesReadSelector(notification, selector))),
    NOTIFICATION_DELETE: ({ id }) => change((notifications) => notifications.filter((held) => held.id !== id)),
    RELATIONSHIP_ADD: ({ type, user }) => {
      if (type !== 'PENDING_IN') readRequestOf(user.id)
    },
    RELATIONSHIP_REMOVE: ({ userId }) => readRequestOf(userId),
  })
}
